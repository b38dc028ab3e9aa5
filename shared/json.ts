/** What a stored text holds; null when it cannot be read. */
export function parseJson(text: unknown): unknown {
  if (typeof text !== 'string' || text === '') return null;
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/** A list, also from its JSON text; anything else is an empty one. */
export function parseJsonArray<Item>(value: unknown): Item[] {
  const list = typeof value === 'string' ? parseJson(value) : value;
  return Array.isArray(list) ? list : [];
}

/** A record from its JSON text; anything else is an empty one. */
export function parseJsonObject(text: unknown): Record<string, unknown> {
  const record = parseJson(text);
  return typeof record === 'object' && record !== null && !Array.isArray(record) ? { ...record } : {};
}

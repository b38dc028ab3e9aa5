/** A field's text with its selection; without a known caret typing goes on at the end. */
export type Written = { value: string; start: number; end: number };

/** Null when the text would not fit. */
export function typeKey({ value, start, end }: Written, key: string, maxLength = -1): Written | null {
  const next = value.slice(0, start) + key + value.slice(end);
  if (maxLength >= 0 && next.length > maxLength) return null;
  return { value: next, start: start + key.length, end: start + key.length };
}

/** Null when there is nothing before the caret. */
export function eraseBack({ value, start, end }: Written): Written | null {
  if (end === 0) return null;
  const before = value.slice(0, start);
  // A character outside the basic plane is two units long and goes as a whole.
  const from = start === end ? start - (Array.from(before).at(-1)?.length ?? 0) : start;
  return { value: value.slice(0, from) + value.slice(end), start: from, end: from };
}

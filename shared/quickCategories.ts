import { parseJsonArray } from './json';

/** A category whose products the scanning till shows as buttons; weighable ones also sell by the kilogram. */
export type QuickCategory = { name: string; weighable: boolean };

/** As stored: objects, or the plain names of older shops. What cannot be read is left out. */
export function parseQuickCategories(text: unknown): QuickCategory[] {
  return parseJsonArray(text).flatMap(entry => {
    const { name, weighable } =
      typeof entry === 'string'
        ? { name: entry, weighable: false }
        : ((entry ?? {}) as Record<string, unknown>);
    return typeof name === 'string' && name.trim() !== ''
      ? [{ name: name.trim(), weighable: Boolean(weighable) }]
      : [];
  });
}

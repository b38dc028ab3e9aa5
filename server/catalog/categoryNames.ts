import { UNCATEGORIZED } from '../../shared/categories';
import type { Driver } from '../db/contract';

/**
 * The category that a written name means, exactly as it is stored: tickets, prices and menus join on it.
 * "Grills" and "grills" may both exist, so the closest name wins; a name that is no category's stays.
 */
export function categoryMeant(written: string, names: string[]): string {
  if (names.includes(written)) return written;
  const text = written.trim();
  return (
    names.find(name => name.trim() === text) ??
    names.find(name => name.trim().toLowerCase() === text.toLowerCase()) ??
    text
  );
}

export const categoryNames = async (db: Driver): Promise<string[]> =>
  (await db.all<{ name: string }>('SELECT name FROM categories ORDER BY name')).map(({ name }) => name);

/** What a product stores as its category. */
export async function canonicalCategory(db: Driver, written: unknown): Promise<string> {
  const text = String(written ?? '');
  return text.trim() === '' ? UNCATEGORIZED : categoryMeant(text, await categoryNames(db));
}

import { nameKey, tidyBlanks } from './blanks';
import type { DoneReply } from './replies';

/** Where products go that no category was named for. It is never deleted; screens show its name translated. */
export const UNCATEGORIZED = 'Uncategorized';

/** The key of a category in a report. To be in none, and in the one for what has none, is the same. */
export const categoryKey = (name: string): string => (name && name !== UNCATEGORIZED ? name : '—');

/** By which a line's category finds its department, whatever its letter case and outer blanks. */
export const departmentKey = (category: unknown): string => `${category ?? ''}`.trim().toLowerCase();

/**
 * Whether the kitchen goes by this category of a sold dish. A dish that was sold without one goes by its product's of
 * today, unless such dishes have a printer.
 */
export const sortsDishes = ({ name, printer_name }: Pick<Category, 'name' | 'printer_name'>): boolean =>
  Boolean(printer_name) || name !== UNCATEGORIZED;

/** The categories that a shop begins with, each with the name under which an Arabic page shows it. */
export const FIRST_CATEGORIES = [
  { name: UNCATEGORIZED, arabic: 'بدون فئة' },
  { name: 'Hot Drinks', arabic: 'مشروبات ساخنة' },
  { name: 'Cold Drinks', arabic: 'مشروبات باردة' },
  { name: 'Desserts', arabic: 'حلويات' },
];

/**
 * The category that a written name means, exactly as it is stored: tickets, prices and menus join on it.
 * "Grills" and "grills" may both exist, so the closest name wins; a name that is no category's stays.
 */
export function categoryMeant(written: string, names: string[]): string {
  if (names.includes(written)) return written;
  const text = tidyBlanks(written);
  return (
    names.find(name => tidyBlanks(name) === text) ??
    names.find(name => nameKey(name) === nameKey(text)) ??
    firstCategoryShownAs(text, names) ??
    text
  );
}

/** The shop's category that Arabic pages show under this name, although it is stored in English. */
export const firstCategoryShownAs = (text: string, names: string[]): string | undefined =>
  FIRST_CATEGORIES.find(({ name, arabic }) => arabic === text && names.includes(name))?.name;

/** A section of the menu, which is also a department of the kitchen. */
export type Category = {
  id: string;
  name: string;
  /** Empty for none, as the colour. */
  icon: string;
  color: string;
  printer_name: string | null;
  /** JSON. */
  extra_printers: string | null;
};

/** `POST /api/categories` */
export type NewCategoryRequest = { name: string };
export type NewCategoryReply = DoneReply & { id: string; name: string };

/** `PUT /api/categories/:id` */
export type CategoryRequest = {
  icon?: string;
  color?: string;
  /** All of them, the department's main one first. */
  printers?: string[];
  /** The main one alone, as older versions send it. */
  printer_name?: string;
};

/** What was sent, as it is stored now. */
export type CategoryReply = DoneReply & {
  id: string;
  icon?: string;
  color?: string;
  printer_name?: string | null;
  extra_printers?: string[];
};

import { basename, join } from 'node:path';
import type { SavedWorkbook } from '../shared/desktopBridge';
import type { Platform } from './platform/platform';

type Row = Record<string, unknown>;

/** Asks where to save, then writes the rows as one sheet under their field names. */
export async function exportExcel(platform: Platform, rows: Row[], fileName: string): Promise<SavedWorkbook> {
  const { default: writeWorkbook } = await import('write-excel-file/node');
  // The page proposes a name, never a place.
  const proposed = join(platform.folders.documents, basename(fileName) || 'orders.xlsx');
  const filePath = await platform.chooseFile('Export Orders to Excel', proposed, {
    name: 'Excel Workbook',
    extension: 'xlsx',
  });
  if (!filePath) return { success: false, reason: 'canceled' };
  try {
    const titles = [...new Set(rows.flatMap(Object.keys))];
    const heading = titles.map(value => ({ value, fontWeight: 'bold' as const }));
    const data = [heading, ...rows.map(row => titles.map(title => cellOf(row[title])))];
    const columns = titles.map(title => ({ width: widthOf(title, rows) }));
    await writeWorkbook([{ sheet: 'Orders', data, columns }]).toFile(filePath);
    return { success: true, filePath };
  } catch (error) {
    return { success: false, reason: (error as Error).message };
  }
}

/** In characters. */
function widthOf(title: string, rows: Row[]): number {
  const longest = rows.reduce((most, row) => Math.max(most, String(row[title] ?? '').length), title.length);
  return Math.min(60, Math.max(10, longest) + 2);
}

function cellOf(value: unknown): string | number | boolean | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  if (typeof value === 'boolean') return value;
  // A control character would make the file unreadable.
  return String(value ?? '').replace(/[^\P{Cc}\t\n\r]/gu, '') || null;
}

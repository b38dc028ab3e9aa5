import type { SheetData } from 'write-excel-file/browser';
import { desktopBridge, type ExcelRow } from '../app/desktop';
import { pageLang } from '../i18n/texts';

export type ExportResult = {
  ok: boolean;
  /** Where the desktop program saved it. */
  filePath?: string;
  /** The person closed the save dialog. */
  canceled?: boolean;
  /** 'empty' when there was nothing to export. */
  reason?: string;
};

/** Saves the rows as a workbook: through the save dialog on the desktop, else as a download. Never throws. */
export async function exportRowsToExcel(
  rows: ExcelRow[],
  fileName: string,
  sheetName = 'Report',
): Promise<ExportResult> {
  if (rows.length === 0) return { ok: false, reason: 'empty' };
  const desktop = desktopBridge();
  if (!desktop?.isDesktop || !desktop.exportExcel)
    return exportWorkbook([{ name: sheetName, rows }], fileName, { rtl: pageLang() === 'ar' });
  try {
    const saved = await desktop.exportExcel(rows, fileName);
    if (saved.success) return { ok: true, filePath: saved.filePath };
    if (saved.reason === 'canceled') return { ok: false, canceled: true };
    return { ok: false, reason: saved.reason || 'failed' };
  } catch (error) {
    return { ok: false, reason: messageOf(error) || 'failed' };
  }
}

export type ExcelSheet = { name: string; rows: ExcelRow[] };

/** A workbook of several sheets, always as a download; sheets without rows are left out. Never throws. */
export async function exportWorkbook(
  sheets: ExcelSheet[],
  fileName: string,
  { rtl = false } = {},
): Promise<ExportResult> {
  const filled = sheets.filter(sheet => sheet.rows.length > 0);
  if (filled.length === 0) return { ok: false, reason: 'empty' };
  try {
    const names = filled.map(sheet => sheetNameOf(sheet.name));
    const twice = names.find((name, index) => names.indexOf(name) !== index);
    if (twice) throw new Error(`Two sheets are named "${twice}".`);
    const { default: writeWorkbook } = await import('write-excel-file/browser');
    const pages = filled.map(({ rows }, index) => ({
      sheet: names[index],
      data: sheetDataOf(rows),
      columns: columnWidths(rows).map(width => ({ width })),
      rightToLeft: rtl,
    }));
    await writeWorkbook(pages).toFile(fileName);
    return { ok: true };
  } catch (error) {
    return { ok: false, reason: messageOf(error) || 'error' };
  }
}

/**
 * Titles as keys of a row. One that repeats, or is a whole number, gets blanks at its end: it would overwrite
 * the other column, or move to the front.
 */
export function distinctTitles(titles: string[]): string[] {
  const taken = new Set<string>();
  for (let title of titles) {
    while (taken.has(title) || /^\d+$/.test(title)) title += ' ';
    taken.add(title);
  }
  return [...taken];
}

/** A workbook refuses some characters in a sheet's name, and more than 31 of them. */
export function sheetNameOf(name: string): string {
  return (
    name
      .replace(/[[\]:*?/\\]/g, ' ')
      .trim()
      .slice(0, 31) || 'Sheet'
  );
}

export function sheetDataOf(rows: ExcelRow[]): SheetData {
  const titles = Object.keys(rows[0]);
  const heading = titles.map(title => ({ value: title, fontWeight: 'bold' as const }));
  return [heading, ...rows.map(row => titles.map(title => cellOf(row[title])))];
}

/** In characters: the longest cell of the column and a little air. */
export function columnWidths(rows: ExcelRow[]): number[] {
  return Object.keys(rows[0]).map(title => {
    const longest = rows.reduce((most, row) => Math.max(most, String(row[title] ?? '').length), title.length);
    return Math.min(60, longest + 2);
  });
}

function cellOf(value: ExcelRow[string]): string | number | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  // Control characters, which scanners and imports leave in names, would make the file unreadable.
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is removed
  return value ? value.replace(/[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]/g, '') : null;
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : '');

import { basename, join } from 'node:path';
import type { SavedWorkbook } from '../shared/desktopBridge';
import { type ExcelRow, workbookPages } from '../shared/workbook';
import type { Platform } from './platform/platform';

/** Asks where to save, then writes the rows as one sheet under their field names. */
export async function exportExcel(
  platform: Platform,
  rows: ExcelRow[],
  fileName: string,
): Promise<SavedWorkbook> {
  const { default: writeWorkbook } = await import('write-excel-file/node');
  // The page proposes a name, never a place.
  const proposed = join(platform.folders.documents, basename(fileName) || 'orders.xlsx');
  const filePath = await platform.chooseFile('Export Orders to Excel', proposed, {
    name: 'Excel Workbook',
    extension: 'xlsx',
  });
  if (!filePath) return { success: false, reason: 'canceled' };
  try {
    await writeWorkbook(workbookPages([{ name: 'Orders', rows }])).toFile(filePath);
    return { success: true, filePath };
  } catch (error) {
    return { success: false, reason: (error as Error).message };
  }
}

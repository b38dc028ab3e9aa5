import { barcodeIn } from '../../../shared/catalog/barcode';
import type { ProductImportMode } from '../../../shared/catalog/imports';
import type { SheetRow } from '../../office/readSheet';

type Row = SheetRow<'name' | 'barcode' | 'category'>;

/**
 * By what the server knows a row again within one request, for the requests after it. Goods without a barcode are
 * known in a menu and in a count alone.
 */
function keysOf({ cells }: Row, { menu, mode }: { menu: boolean; mode: ProductImportMode }): string[] {
  const barcode = barcodeIn(cells.barcode);
  const name = cells.name.toLowerCase();
  const keys = barcode ? [`barcode ${barcode}`] : [];
  if (menu) keys.push(`name ${name}`);
  else if (mode === 'reconcile' && !barcode)
    keys.push(`name ${cells.name} in ${cells.category.toLowerCase()}`);
  return keys;
}

/** Remembers what earlier slices of a file have brought. */
export function rememberRows(kind: { menu: boolean; mode: ProductImportMode }) {
  const seen = new Set<string>();
  return {
    has: (row: Row) => keysOf(row, kind).some(key => seen.has(key)),
    add(rows: Row[]) {
      for (const row of rows) for (const key of keysOf(row, kind)) seen.add(key);
    },
  };
}

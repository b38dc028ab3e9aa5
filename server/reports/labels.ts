import { BLANK } from '../../shared/reports/figures';
import { type Driver, whereMissing } from '../db/contract';
import type { ProductRow } from '../db/rows';

/** The key under which a name is added up. */
export const keyOf = (name: string | null): string => name?.trim() || BLANK;

export type ProductLabels = Record<'nameOf' | 'categoryOf' | 'barcodeOf', (productId: string) => string>;

/** What the catalog says of a product today; the empty text where it says nothing. */
export async function productLabels(db: Driver): Promise<ProductLabels> {
  const rows = await db.all<Pick<ProductRow, 'id' | 'name' | 'category' | 'barcode'>>(
    'SELECT id, name, category, barcode FROM products',
  );
  const products = new Map(rows.map(row => [row.id, row]));
  return {
    nameOf: id => products.get(id)?.name ?? '',
    categoryOf: id => products.get(id)?.category?.trim() ?? '',
    barcodeOf: id => products.get(id)?.barcode ?? '',
  };
}

export async function namesById(
  db: Driver,
  table: 'sales_channels' | 'branches',
): Promise<Map<string, string>> {
  const rows = await db
    .all<{ id: string; name: string }>(`SELECT id, name FROM ${table}`)
    .catch(whereMissing([]));
  return new Map(rows.map(({ id, name }) => [String(id), name]));
}

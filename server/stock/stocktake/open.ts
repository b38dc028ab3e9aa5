import type { StocktakeRequest } from '../../../shared/stock/stocktake';
import { nowIso, nowMs } from '../../clock';
import { insertMany } from '../../db/bulk';
import type { Transaction } from '../../db/contract';
import { insertRow } from '../../db/row';
import type { StocktakeLineRow } from '../../db/rows';
import { readFields, readText } from '../../http/body';
import { forCallers, httpError } from '../../http/errors';
import { getBusinessType, isSupermarket } from '../shopType';

type StocktakeOpening = { scope: string; note: string; cashierName: string };

export function readStocktakeOpening(body: unknown): StocktakeOpening {
  const { scope, note, cashier_name } = readFields<StocktakeRequest>(body);
  const counted = readText(scope);
  if (counted && counted !== 'inventory' && counted !== 'products') {
    throw httpError(400, forCallers('scope must be "inventory" or "products".'));
  }
  return { scope: counted, note: readText(note, 200), cashierName: readText(cashier_name) };
}

type CountedRow = Pick<StocktakeLineRow, 'product_id' | 'inventory_id' | 'name' | 'unit'> & {
  quantity: number;
};

const PRODUCTS_TO_COUNT = `
  SELECT p.id AS product_id, i.id AS inventory_id, p.name, i.unit, i.quantity
    FROM products AS p
    JOIN product_recipes AS r ON r.product_id = p.id
    JOIN inventory AS i ON i.id = r.inventory_id
   WHERE (SELECT COUNT(*) FROM product_recipes AS lines WHERE lines.product_id = p.id) = 1
   ORDER BY p.name`;

const ITEMS_TO_COUNT = `
  SELECT '' AS product_id, id AS inventory_id, name, unit, quantity FROM inventory ORDER BY name`;

/** Starts a count with what the books expect to be on hand. Returns the session's id. */
export async function openStocktake(
  tx: Transaction,
  { scope, note, cashierName }: StocktakeOpening,
): Promise<string> {
  const byProduct = scope ? scope === 'products' : isSupermarket(await getBusinessType(tx));
  const rows = await tx.all<CountedRow>(byProduct ? PRODUCTS_TO_COUNT : ITEMS_TO_COUNT);
  if (rows.length === 0) throw httpError(400, 'No stocked products to count.');

  const id = `st_${nowMs()}${Math.random().toString(36).slice(2, 8)}`;
  const session = { status: 'open', note, created_by: cashierName, created_at: nowIso() };
  await insertRow(tx, 'stocktake_sessions', { id, ...session });
  await insertMany(
    tx,
    'INSERT INTO stocktake_lines (id, session_id, product_id, inventory_id, name, unit, expected_qty)',
    rows.map(({ product_id, inventory_id, name, unit, quantity }, position) => [
      `${nowMs()}_${position}_${Math.random().toString(36).slice(2, 8)}`,
      id,
      product_id,
      inventory_id,
      name,
      unit,
      quantity,
    ]),
  );
  return id;
}

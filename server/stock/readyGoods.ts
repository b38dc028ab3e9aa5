import { nameKey } from '../../shared/blanks';
import { PIECE, sameUnit } from '../../shared/units';
import type { Driver, Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import type { InventoryRow, ProductRow } from '../db/rows';
import { genRowId } from '../ids';
import { ITEMS_ONCE } from './itemQueries';
import { getBusinessType, isSupermarket } from './shopType';

/**
 * In a café, only what is counted in pieces is sold as it came in. Coffee in kilos is a material, and so may be one for
 * which nobody chose a unit.
 */
const isReady = ({ unit }: Pick<InventoryRow, 'unit'>): boolean =>
  [PIECE, 'علبة'].some(piece => sameUnit(piece, unit));

/** The goods in the inventory that no product is counted as, and that nothing is made of. */
const unsoldGoods = (db: Driver): Promise<Pick<InventoryRow, 'id' | 'name' | 'unit' | 'avg_cost'>[]> =>
  db.all(
    `SELECT id, name, unit, avg_cost
       FROM ${ITEMS_ONCE} AS item
      WHERE id NOT IN (SELECT inventory_id FROM product_recipes
                       UNION SELECT inventory_id FROM modifier_option_recipes
                       UNION SELECT inventory_id FROM prep_recipe_lines)`,
  );

/** The goods that a new product may turn out to be. */
export async function goodsWithoutProduct(db: Driver): Promise<Pick<InventoryRow, 'name'>[]> {
  const goods = await unsoldGoods(db);
  return isSupermarket(await getBusinessType(db)) ? goods : goods.filter(isReady);
}

/**
 * Call it with the names of new products or new stock items. What is sold without a recipe is sold as it came in: it is
 * counted as the goods of its name, whichever of the two was there first.
 *
 * A dish whose cost its owner has written down is made in the kitchen, and keeps that cost. So is half a chicken,
 * which sells for less than the whole one has cost.
 */
export async function linkReadyGoods(tx: Transaction, names: string[]): Promise<void> {
  const fresh = new Set(names.map(nameKey));
  const isFresh = ({ name }: Pick<InventoryRow, 'name'>) => fresh.has(nameKey(name));
  if (fresh.size === 0) return;
  const products = await tx.all<Pick<ProductRow, 'id' | 'name' | 'price'>>(
    'SELECT id, name, price FROM products WHERE cost = 0 AND id NOT IN (SELECT product_id FROM product_recipes)',
  );
  const sold = products.filter(isFresh);
  if (sold.length === 0) return;
  const goods = (await unsoldGoods(tx)).filter(item => isFresh(item) && isReady(item));
  const free = new Map(goods.map(item => [nameKey(item.name), item]));
  for (const { id: product_id, name, price } of sold) {
    const item = free.get(nameKey(name));
    if (!item || item.avg_cost > price) continue;
    const line = { product_id, inventory_id: item.id, quantity: 1 };
    await insertRow(tx, 'product_recipes', { id: genRowId(), ...line });
    free.delete(nameKey(name));
  }
}

import { nameKey } from '../../shared/blanks';
import { sellsGoods } from '../../shared/businessTypes';
import { spellingKey } from '../../shared/spellingKey';
import { isCarton, PIECE, sameUnit } from '../../shared/units';
import type { Driver, Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import type { InventoryRow, ProductRow } from '../db/rows';
import { genRowId } from '../ids';
import { changeBaseUnit } from './baseUnit';
import { ITEMS_ONCE } from './itemQueries';
import { changeItem } from './moveStock';
import { openDocumentInUnit } from './openDocuments';
import { isPiece } from './ownStock';
import { getBusinessType, isSupermarket } from './shopType';

/**
 * What a kitchen counts in pieces is sold as it came in. Coffee in kilos or tins is a material, and so may be one for
 * which nobody chose a unit.
 */
const isReady = ({ unit }: Pick<InventoryRow, 'unit'>, hasKitchen: boolean): boolean =>
  hasKitchen ? sameUnit(PIECE, unit) : isPiece(unit);

/** The goods in the inventory that no product is counted as, and that nothing is made of. */
const unsoldGoods = (db: Driver): Promise<Pick<InventoryRow, 'id' | 'name' | 'unit' | 'avg_cost'>[]> =>
  db.all(
    `SELECT id, name, unit, avg_cost
       FROM ${ITEMS_ONCE} AS item
      WHERE id NOT IN (SELECT inventory_id FROM product_recipes
                       UNION SELECT inventory_id FROM modifier_option_recipes
                       UNION SELECT inventory_id FROM prep_recipe_lines)`,
  );

/**
 * The goods that a new product may turn out to be, in a supermarket. There a product and its stock have one name.
 * Elsewhere a dish keeps its own spelling.
 */
export const goodsWithoutProduct = async (db: Driver): Promise<Pick<InventoryRow, 'name'>[]> =>
  (await isSupermarket(db)) ? unsoldGoods(db) : [];

/**
 * Call it with the names of new products or new stock items. What is sold without a recipe is sold as it came in: it is
 * counted as the goods of its name, whichever of the two was there first, and whether they end in ة or ه.
 *
 * A kitchen's dish whose cost its owner has written down is made there, and keeps that cost. So is half a chicken,
 * which sells for less than the whole one has cost.
 */
export async function linkReadyGoods(tx: Transaction, names: string[]): Promise<void> {
  const fresh = new Set(names.map(spellingKey));
  const isFresh = ({ name }: Pick<InventoryRow, 'name'>) => fresh.has(spellingKey(name));
  if (fresh.size === 0) return;
  const products = await tx.all<Pick<ProductRow, 'id' | 'name' | 'price' | 'cost'>>(
    'SELECT id, name, price, cost FROM products WHERE id NOT IN (SELECT product_id FROM product_recipes)',
  );
  const sold = products.filter(isFresh);
  if (sold.length === 0) return;
  const hasKitchen = !sellsGoods(await getBusinessType(tx));
  const goods = (await unsoldGoods(tx)).filter(item => isFresh(item) && isReady(item, hasKitchen));
  const free = new Map(goods.map(item => [spellingKey(item.name), item]));
  for (const { id: product_id, name, price, cost } of sold) {
    const item = free.get(spellingKey(name));
    if (!item || (hasKitchen && (cost > 0 || item.avg_cost > price))) continue;
    const line = { product_id, inventory_id: item.id, quantity: 1 };
    await insertRow(tx, 'product_recipes', { id: genRowId(), ...line });
    if (cost > 0 && !item.avg_cost) await changeItem(tx, item.id, { avg_cost: cost });
    free.delete(spellingKey(name));
  }
}

/**
 * Call it with new products before they get their stock. Goods that came in cartons before are counted in pieces from now
 * on, as they are sold. `caseSize` is how many are in a carton.
 */
export async function unpackCartons(
  tx: Transaction,
  products: { name: string; caseSize: number | null }[],
): Promise<void> {
  const sizes = new Map(products.map(({ name, caseSize }) => [nameKey(name), caseSize]));
  // Where locations share their items, each would have to count them anew.
  if (tx.fanOutInventoryItem || ![...sizes.values()].some(Boolean)) return;
  for (const { id, name, unit } of await unsoldGoods(tx)) {
    const factor = isCarton(unit ?? '') && sizes.get(nameKey(name));
    if (!factor || (await openDocumentInUnit(tx, id))) continue;
    await changeBaseUnit(tx, id, { unit: PIECE, factor, cashierName: '' });
  }
}

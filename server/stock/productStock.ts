import { groupedBy } from '../../shared/groupedBy';
import { numberOf } from '../../shared/money/fils';
import { PIECE } from '../../shared/units';
import type { Driver, Transaction } from '../db';
import { insertRow } from '../db/row';
import type { ProductRecipeRow } from '../db/rows';
import { genRowId } from '../ids';
import { lockStock } from './avgCost';
import { itemsInUse } from './inUse';
import { itemById } from './itemQueries';
import { addStock, addToItem, itemNamed } from './items';
import { canBecomeOwn, isOwnStock, noTrackedStock, ownItemId, stockName } from './ownStock';

export const stockItemsOf = (db: Driver, productId: string) =>
  db.all<Pick<ProductRecipeRow, 'inventory_id' | 'quantity'>>(
    'SELECT inventory_id, quantity FROM product_recipes WHERE product_id = ?',
    productId,
  );

/** The stock item that is counted as this product; null for a dish, which is made of several or of none. */
export async function productStockLink(db: Driver, productId: string): Promise<string | null> {
  const items = await stockItemsOf(db, productId);
  return items.length === 1 ? items[0]!.inventory_id : null;
}

/** Whether a product (other than the one named) is counted as this item. */
async function isOwnedStockRow(db: Driver, inventoryId: string, exceptProductId = ''): Promise<boolean> {
  const lines = await db.all<Pick<ProductRecipeRow, 'product_id' | 'inventory_id' | 'quantity'>>(
    `SELECT product_id, inventory_id, quantity FROM product_recipes
      WHERE product_id IN (SELECT product_id FROM product_recipes WHERE inventory_id = ?) AND product_id <> ?`,
    inventoryId,
    exceptProductId,
  );
  return [...groupedBy(lines, ({ product_id }) => product_id).values()].some(isOwnStock);
}

/**
 * Adds units to the stock item that a product is counted as, and creates the item when the product has no
 * recipe. A priced delivery moves the average cost, which the product shows as its own.
 */
export async function ensureProductStock(
  tx: Transaction,
  productId: string,
  productName: string,
  quantity: number,
  unitCost?: number,
): Promise<string> {
  const units = numberOf(quantity);
  // Two first deliveries at once would each link the item, and every sale would take it twice.
  await lockStock(tx);
  const own = ownItemId(await stockItemsOf(tx, productId));
  const id = own
    ? await addUnits(tx, own, units, unitCost)
    : await linkNewStock(tx, productId, productName, units, unitCost);
  if (numberOf(unitCost) > 0) {
    await tx.run(
      'UPDATE products SET cost = COALESCE((SELECT avg_cost FROM inventory WHERE id = ?), cost) WHERE id = ?',
      id,
      productId,
    );
  }
  return id;
}

async function addUnits(tx: Transaction, id: string, units: number, unitCost?: number): Promise<string> {
  const item = await itemById(tx, id);
  if (!item) throw noTrackedStock();
  await addToItem(tx, item, units, unitCost);
  return id;
}

async function linkNewStock(
  tx: Transaction,
  productId: string,
  productName: string,
  units: number,
  unitCost?: number,
): Promise<string> {
  const name = await freeStockName(tx, productName.trim());
  const id = await addStock(tx, { name, quantity: units, unit: PIECE, unitCost });
  const link = { product_id: productId, inventory_id: id, quantity: 1 };
  await insertRow(tx, 'product_recipes', { id: genRowId(), ...link });
  return id;
}

/** The first of its names under which no other goods are stocked. */
async function freeStockName(db: Driver, productName: string): Promise<string> {
  for (let n = 1; ; n++) {
    const name = stockName(productName, n);
    const item = await itemNamed(db, name);
    if (!item) return name;
    const isInUse = (await itemsInUse(db, [item.id])).has(item.id);
    if (canBecomeOwn(item, { isOwned: await isOwnedStockRow(db, item.id), isInUse })) return item.name;
  }
}

import { groupedBy } from '../../shared/groupedBy';
import { numberOf } from '../../shared/money/fils';
import { PIECE } from '../../shared/units';
import type { Driver, Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import type { InventoryRow, ProductRow } from '../db/rows';
import { genRowId } from '../ids';
import { costsOf, lockStock } from './avgCost';
import { itemsInUse } from './inUse';
import { itemById } from './itemQueries';
import { addStock, addToItem, itemNamed, type StockArrival } from './items';
import {
  canBecomeOwn,
  noTrackedStock,
  ownLink,
  ownStockOf,
  type StockLink,
  stockName,
  tracksName,
} from './ownStock';

const recipeOf = (db: Driver, productId: string) =>
  db.all<StockLink>('SELECT inventory_id, quantity FROM product_recipes WHERE product_id = ?', productId);

type Product = Pick<ProductRow, 'id' | 'name'>;

/** The stock item that is counted as this product; nothing for a dish, and for one without a recipe. */
export const productStockLink = async (db: Driver, product: Product): Promise<StockLink | undefined> =>
  linkIn(db, product, await recipeOf(db, product.id));

async function linkIn(
  db: Driver,
  { id, name }: Product,
  recipe: StockLink[],
): Promise<StockLink | undefined> {
  const mayBeConverted = recipe.length === 1 && recipe[0]!.quantity !== 1;
  const isItself = mayBeConverted && (await ownStockOf(db, id, name)) !== undefined;
  return ownLink(recipe, () => isItself);
}

/** The stock item out of which a product goes that is thrown away; nothing where it is made of several. */
export async function onlyMaterial(db: Driver, productId: string): Promise<StockLink | undefined> {
  const [link, ...more] = await recipeOf(db, productId);
  return link && more.length === 0 && link.quantity > 0 ? link : undefined;
}

/** Whether the product's stock is that of what it is made of. */
export async function isDish(db: Driver, product: Product): Promise<boolean> {
  const recipe = await recipeOf(db, product.id);
  return recipe.length > 0 && !(await linkIn(db, product, recipe));
}

/** Whether a product (other than the one named) is counted as this item. */
async function isOwnedStockRow(db: Driver, item: Pick<InventoryRow, 'id' | 'name'>): Promise<boolean> {
  const lines = await db.all<StockLink & { product_id: string; name: string }>(
    `SELECT line.product_id, line.inventory_id, line.quantity, product.name
       FROM product_recipes AS line
       JOIN products AS product ON product.id = line.product_id
      WHERE line.product_id IN (SELECT product_id FROM product_recipes WHERE inventory_id = ?)`,
    item.id,
  );
  return [...groupedBy(lines, ({ product_id }) => product_id).values()].some(recipe =>
    ownLink(recipe, () => tracksName(item.name, recipe[0]!.name)),
  );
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
): Promise<{ link: StockLink; arrival: StockArrival }> {
  const units = numberOf(quantity);
  // Two first deliveries at once would each link the item, and every sale would take it twice.
  await lockStock(tx);
  const product = { id: productId, name: productName };
  const recipe = await recipeOf(tx, productId);
  const own = await linkIn(tx, product, recipe);
  if (!own && recipe.length > 0) throw noTrackedStock();
  const arrival = own
    ? await addUnits(tx, own, units, unitCost)
    : await linkNewStock(tx, product, units, unitCost);
  const link = own ?? { inventory_id: arrival.inventory_id, quantity: 1 };
  if (numberOf(unitCost) > 0) {
    await tx.run(
      'UPDATE products SET cost = COALESCE((SELECT avg_cost FROM inventory WHERE id = ?) * ?, cost) WHERE id = ?',
      [link.inventory_id, link.quantity, productId],
    );
  }
  return { link, arrival };
}

async function addUnits(
  tx: Transaction,
  { inventory_id, quantity: each }: StockLink,
  units: number,
  unitCost?: number,
): Promise<StockArrival> {
  const item = await itemById(tx, inventory_id);
  if (!item) throw noTrackedStock();
  const arrival = await addToItem(tx, item, units * each, numberOf(unitCost) / each);
  return { inventory_id, ...costsOf(each, arrival) };
}

async function linkNewStock(
  tx: Transaction,
  product: Product,
  units: number,
  unitCost?: number,
): Promise<StockArrival> {
  const name = await freeStockName(tx, product.name.trim());
  const arrival = await addStock(tx, { name, quantity: units, unit: PIECE, unitCost });
  const link = { inventory_id: arrival.inventory_id, quantity: 1 };
  await insertRow(tx, 'product_recipes', { id: genRowId(), product_id: product.id, ...link });
  const own = await tx.get<Pick<ProductRow, 'cost'>>('SELECT cost FROM products WHERE id = ?', product.id);
  // Until now it cost what its owner had written down.
  return { ...arrival, avg_cost_before: arrival.avg_cost_before || numberOf(own?.cost) };
}

/** The first of its names under which no other goods are stocked. */
async function freeStockName(db: Driver, productName: string): Promise<string> {
  for (let n = 1; ; n++) {
    const name = stockName(productName, n);
    const item = await itemNamed(db, name);
    if (!item) return name;
    const isInUse = (await itemsInUse(db, [item.id])).has(item.id);
    if (canBecomeOwn(item, { isOwned: await isOwnedStockRow(db, item), isInUse })) return item.name;
  }
}

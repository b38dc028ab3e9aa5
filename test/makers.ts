import type { SqlValue } from '../server/db';
import type { Reply } from './client';
import type { TestShop } from './shop';

type Columns = Record<string, SqlValue>;
let made = 0;
/** An id, and a name, that no other row of the test has. */
const fresh = (kind: string) => `${kind}${++made}`;

async function insert(shop: TestShop, table: string, row: Columns): Promise<void> {
  const columns = Object.keys(row);
  await shop.db.run(
    `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
    Object.values(row),
  );
}

/** A product for 2 dinars; `columns` says what matters to the test. Returns its id, as all makers do. */
export async function makeProduct(shop: TestShop, columns: Columns = {}): Promise<string> {
  const id = fresh('product');
  const product = { id, name: `Tea ${id}`, price: 2, category: 'Hot Drinks', ...columns };
  await insert(shop, 'products', product);
  return product.id as string;
}

/** A stock item with 100 kg on hand at 1 dinar the kg. */
export async function makeStock(shop: TestShop, columns: Columns = {}): Promise<string> {
  const id = fresh('stock');
  const item = { id, name: id, quantity: 100, unit: 'kg', avg_cost: 1, lastUpdated: '', ...columns };
  await insert(shop, 'inventory', item);
  return item.id as string;
}

/** A dish and what one portion takes of each stock item; without a recipe, 0.25 kg of a stock of its own. */
export async function makeDish(
  shop: TestShop,
  columns: Columns = {},
  recipe?: Record<string, number>,
): Promise<string> {
  const dish = await makeProduct(shop, columns);
  for (const [inventory_id, quantity] of Object.entries(recipe ?? { [await makeStock(shop)]: 0.25 })) {
    await insert(shop, 'product_recipes', { id: fresh('recipe'), product_id: dish, inventory_id, quantity });
  }
  return dish;
}

export async function makeCustomer(shop: TestShop, columns: Columns = {}): Promise<string> {
  const id = fresh('customer');
  const customer = { id, name: `Sami ${id}`, ...columns };
  await insert(shop, 'customers', customer);
  return customer.id as string;
}

/** A table of the dining room. Opening a bill on it needs the feature `tables`: see `withFeatures`. */
export async function makeTable(shop: TestShop, columns: Columns = {}): Promise<string> {
  const id = fresh('table');
  const table = { id, name: `T ${id}`, ...columns };
  await insert(shop, 'dining_tables', table);
  return table.id as string;
}

/** Changes the shop's settings directly, whoever may set them. */
export async function setSettings(shop: TestShop, settings: Columns): Promise<void> {
  const columns = Object.keys(settings);
  await shop.db.run(
    `UPDATE business_settings SET ${columns.map(column => `${column} = ?`).join(', ')} WHERE id = 1`,
    Object.values(settings),
  );
}

/** Switches modules of the shop on or off, whatever its kind. */
export const setFeatures = (shop: TestShop, features: Record<string, boolean>) =>
  setSettings(shop, { features: JSON.stringify(features) });

/** One unit of a product for 2 dinars, as the till sends it. */
export const lineOf = (id: string, fields: object = {}) => ({
  id,
  name: id,
  price: 2,
  quantity: 1,
  ...fields,
});

/** A cash sale as the till sends it, of one tea unless `fields` says what else. */
export function saleOf(
  fields: { items?: { price: number; quantity: number }[]; [field: string]: unknown } = {},
) {
  const items = fields.items ?? [{ name: 'Tea', price: 2, quantity: 1 }];
  const total = items.reduce((sum, { price, quantity }) => sum + price * quantity, 0);
  return { total: Math.round(total * 1000) / 1000, payment_method: 'Cash', ...fields, items };
}

/** Sells through the till's route and gives the reply; one that is no sale is the test's own fault. */
export async function sell(shop: TestShop, fields?: Parameters<typeof saleOf>[0]): Promise<Reply['body']> {
  const { status, body } = await shop.post('/api/orders', saleOf(fields));
  if (status !== 201) throw new Error(`The sale was refused with ${status}: ${JSON.stringify(body)}`);
  return body;
}

import { groupedBy } from '../../shared/groupedBy';
import { numberOf, sumOf } from '../../shared/money/fils';
import { unitNetOf } from '../../shared/money/lines';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import type { InventoryRow, ProductRecipeRow, ProductRow } from '../db/rows';
import { getTaxRate } from '../sales/tax';
import { getSettings } from '../settings/record';
import { ITEMS_ONCE } from './itemQueries';
import { costOfInventory, loadCostCaches } from './theoreticalCost';

type Product = Pick<ProductRow, 'id' | 'name' | 'price' | 'cost' | 'case_size' | 'tax_exempt' | 'tax_rate'>;
export type Ingredient = Pick<ProductRecipeRow, 'product_id' | 'inventory_id' | 'quantity'> &
  Pick<InventoryRow, 'name' | 'unit'>;

/** What one unit of a product costs, and what each ingredient adds to that. */
export type ProductCost = { product: Product; cost: number; ingredients: (Ingredient & { cost: number })[] };

/** What one unit of each product costs, by the product's id. `prices` has the items that cost other than on average. */
export async function productCosts(
  db: Driver,
  productIds: string[],
  prices = new Map<string, number>(),
): Promise<Map<string, ProductCost>> {
  if (productIds.length === 0) return new Map();
  const products = await allByIds<Product>(
    db,
    productIds,
    ids => `SELECT id, name, price, cost, case_size, tax_exempt, tax_rate FROM products WHERE id IN (${ids})`,
  );
  const recipes = await allByIds<Ingredient>(
    db,
    productIds,
    ids => `SELECT line.product_id, line.inventory_id, line.quantity, item.name, item.unit
              FROM product_recipes AS line
              JOIN ${ITEMS_ONCE} AS item ON item.id = line.inventory_id
             WHERE line.product_id IN (${ids})`,
  );
  const caches = await loadCostCaches(
    db,
    recipes.map(({ inventory_id }) => inventory_id),
  );
  for (const [id, price] of prices) caches.avgCost.set(id, price);
  const costed = recipes.map(line => ({
    ...line,
    cost: line.quantity * costOfInventory(line.inventory_id, caches, new Set(), { incomplete: false }),
  }));
  const byProduct = groupedBy(costed, ({ product_id }) => product_id);
  return new Map(
    products.map(product => {
      const ingredients = byProduct.get(product.id) ?? [];
      const cost = ingredients.length > 0 ? sumOf(ingredients.map(({ cost }) => cost)) : product.cost;
      return [product.id, { product, cost, ingredients }];
    }),
  );
}

/**
 * What the till charges for one unit of a product, without its tax. A dish whose size must be chosen costs at most as
 * much as its dearest size.
 */
export async function netPrices(db: Driver, productIds: string[]): Promise<(product: Product) => number> {
  const sizes = await allByIds<{ product_id: string; price: number }>(
    db,
    productIds,
    ids => `SELECT offered.product_id, SUM(dearest.price) AS price
              FROM product_modifier_groups AS offered
              JOIN modifier_groups AS choice ON choice.id = offered.group_id AND choice.required = 1
              JOIN (SELECT group_id, MAX(price) AS price FROM modifier_options GROUP BY group_id) AS dearest
                ON dearest.group_id = choice.id
             WHERE offered.product_id IN (${ids})
             GROUP BY offered.product_id`,
  );
  const added = new Map(sizes.map(({ product_id, price }) => [product_id, numberOf(price)]));
  const { sale_prices_include_tax: price_includes_tax } = await getSettings(db, ['sale_prices_include_tax']);
  const rate = await getTaxRate(db);
  return ({ id, price, ...taxed }) =>
    price > 0
      ? unitNetOf({ ...taxed, price: price + (added.get(id) ?? 0), quantity: 1, price_includes_tax }, rate)
      : 0;
}

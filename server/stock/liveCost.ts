import { groupedBy } from '../../shared/groupedBy';
import { r3 } from '../../shared/money/fils';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import { type ProductRecipe, productRecipes } from './recipes';
import { computeRecipeCostFromCache, loadCostCaches } from './theoreticalCost';

export type LiveCost = {
  /** What one unit costs by its recipe now. */
  live_cost: number | null;
  /** How many units the stock is enough for. */
  live_qty: number | null;
  /** The stock item of which one unit is one unit of the product. */
  stocked_in: string | null;
};

/** Adds the live figures to a page of the product list. */
export async function attachLiveCost(
  db: Driver,
  products: ({ id: string } & Partial<LiveCost>)[],
): Promise<void> {
  if (products.length === 0) return;
  const recipes = groupedBy(
    await productRecipes(
      db,
      products.map(({ id }) => id),
    ),
    recipe => recipe.product_id,
  );
  const items = [...recipes.values()].flat().map(line => line.inventory_id);
  const caches = await loadCostCaches(db, items);
  const onHand = await quantitiesOf(db, items);
  for (const product of products) {
    const lines = recipes.get(product.id);
    product.live_cost = lines ? computeRecipeCostFromCache(product.id, recipes, caches).cost : null;
    product.live_qty = lines ? unitsInStock(lines, onHand) : null;
    product.stocked_in = lines?.length === 1 && lines[0]!.quantity === 1 ? lines[0]!.inventory_id : null;
  }
}

async function quantitiesOf(db: Driver, itemIds: string[]): Promise<Map<string, number>> {
  const items = await allByIds<{ id: string; quantity: number }>(
    db,
    itemIds,
    ids => `SELECT id, SUM(quantity) AS quantity FROM inventory WHERE id IN (${ids}) GROUP BY id`,
  );
  return new Map(items.map(({ id, quantity }) => [id, quantity]));
}

function unitsInStock(lines: ProductRecipe[], onHand: Map<string, number>): number | null {
  const covers = lines
    .filter(({ quantity }) => quantity > 0)
    .map(({ inventory_id, quantity }) => (onHand.get(inventory_id) ?? 0) / quantity);
  return covers.length > 0 ? r3(Math.min(...covers)) : null;
}

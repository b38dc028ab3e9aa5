import { groupedBy } from '../../../shared/groupedBy';
import { tally } from '../../../shared/tally';
import type { Driver } from '../../db/contract';
import type { ProductRecipeRow } from '../../db/rows';
import { computeRecipeCostFromCache, loadCostCaches } from '../../stock/theoreticalCost';

/** What a unit of each product should cost by today's recipe, worked out when it is first asked for. */
export async function recipeCosts(db: Driver) {
  const caches = await loadCostCaches(db);
  const lines = await db.all<Pick<ProductRecipeRow, 'product_id' | 'inventory_id' | 'quantity'>>(
    'SELECT product_id, inventory_id, quantity FROM product_recipes',
  );
  const recipes = groupedBy(lines, line => line.product_id);
  return tally(productId => computeRecipeCostFromCache(productId, recipes, caches));
}

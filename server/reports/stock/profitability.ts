import { groupedBy } from '../../../shared/groupedBy';
import { taxRateOf } from '../../../shared/money/branchPolicy';
import { numberOf } from '../../../shared/money/fils';
import { lineRateOf } from '../../../shared/money/lines';
import { medianOf, shareOf } from '../../../shared/reports/figures';
import type { MenuClass, ProfitabilityReport, ProfitabilityRow } from '../../../shared/reports/stock';
import { tally } from '../../../shared/tally';
import { branchScope, type ScopedProduct } from '../../catalog/branches';
import type { Driver } from '../../db/contract';
import type { ProductRecipeRow } from '../../db/rows';
import { amountSold } from '../../sales/sale';
import { withBranchPolicy } from '../../sales/tax';
import { eachSale } from '../../sales/walk';
import { resolveWindow } from '../../sales/window';
import { getSettings } from '../../settings/record';
import { computeRecipeCostFromCache, loadCostCaches } from '../../stock/theoreticalCost';
import { periodOf, type Query } from '../query';

type Product = Pick<
  ScopedProduct,
  'id' | 'name' | 'category' | 'price' | 'branch_price' | 'cost' | 'tax_exempt' | 'tax_rate'
>;

/** Menu engineering: each product's margin by its recipe, against how often it sells. */
export async function profitability(db: Driver, query: Query): Promise<ProfitabilityReport> {
  const window = resolveWindow(query);
  const sold = tally(() => ({ units: 0 }));
  await eachSale(db, window, sale => {
    if (!sale.counted) return;
    for (const line of sale.lines) sold.of(line.id).units += amountSold(line) || 1;
  });
  const costs = await recipeCosts(db);
  const rateInPrices = await taxInPrices(db);
  const { join, select, where } = await branchScope(db);
  const products = await db.all<Product>(
    `SELECT products.id, name, category, products.price, cost, tax_exempt, tax_rate${select}
       FROM products${join} WHERE ${where} ORDER BY products.id`,
  );

  const items = products.map((product): ProfitabilityRow => {
    const recipe = costs.of(product.id);
    const cost_estimated = !recipe.has_recipe && numberOf(product.cost) > 0;
    const recipe_cost = cost_estimated ? numberOf(product.cost) : recipe.cost;
    const price =
      numberOf(product.branch_price ?? product.price) / (1 + lineRateOf(product, rateInPrices) / 100);
    return {
      id: product.id,
      name: product.name,
      category: product.category,
      price,
      recipe_cost,
      cost_complete: cost_estimated || recipe.complete,
      has_recipe: recipe.has_recipe,
      cost_estimated,
      margin: price - recipe_cost,
      margin_pct: shareOf(price - recipe_cost, price),
      food_cost_pct: shareOf(recipe_cost, price),
      popularity_count: sold.get(product.id)?.units ?? 0,
      menu_class: 'Dog',
    };
  });
  const sellable = items.filter(({ price }) => price > 0);
  const median_popularity = medianOf(sellable.map(item => item.popularity_count));
  const median_margin = medianOf(sellable.map(item => item.margin));
  for (const item of items) {
    // Where most of the menu did not sell, the median is 0; that makes no unsold dish popular.
    const popular = item.popularity_count > 0 && item.popularity_count >= median_popularity;
    item.menu_class = classOf(popular, item.margin >= median_margin);
  }
  items.sort((a, b) => b.popularity_count - a.popularity_count);
  return { ...periodOf(window), median_popularity, median_margin, items };
}

function classOf(popular: boolean, profitable: boolean): MenuClass {
  if (popular) return profitable ? 'Star' : 'Plowhorse';
  return profitable ? 'Puzzle' : 'Dog';
}

/** The shop's rate where its menu prices hold the tax, else 0. */
async function taxInPrices(db: Driver): Promise<number> {
  const settings = await getSettings(db, ['tax_enabled', 'tax_rate', 'sale_prices_include_tax']);
  return settings.sale_prices_include_tax ? taxRateOf(await withBranchPolicy(db, settings)) : 0;
}

/** What a unit of each product should cost by today's recipe, worked out when it is first asked for. */
async function recipeCosts(db: Driver) {
  const caches = await loadCostCaches(db);
  const lines = await db.all<Pick<ProductRecipeRow, 'product_id' | 'inventory_id' | 'quantity'>>(
    'SELECT product_id, inventory_id, quantity FROM product_recipes',
  );
  const recipes = groupedBy(lines, line => line.product_id);
  return tally(productId => computeRecipeCostFromCache(productId, recipes, caches));
}

import { numberOf, r3, sumOf } from '../../shared/money/fils';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import type { ProductRow } from '../db/rows';
import { consumptionOf } from './consumption';
import { linesOf, productIdOf, recipeShareOf, type StockLine, type StockLines } from './lines';
import { loadRecipeTables, type RecipeTables } from './recipes';

/** Freezes the cost of one sold unit onto every line and returns the cost of the whole basket. */
export async function stampItemsCogs(db: Driver, lines: StockLines, tables?: RecipeTables): Promise<number> {
  const basket = linesOf(lines);
  if (basket.length === 0) return 0;
  const recipes = tables ?? (await loadRecipeTables(db, basket));
  const estimates = await estimatesOf(
    db,
    // A dish with a recipe never counts the owner's estimate, even when its materials have no cost yet.
    basket.map(productIdOf).filter(id => id && !recipes.product.get(id)?.length),
  );

  let total = 0;
  for (const line of basket) {
    let cost = (estimates.get(productIdOf(line)) ?? 0) * recipeShareOf(line);
    for (const [id, quantity] of consumptionOf([{ ...line, quantity: 1 }], recipes)) {
      cost += quantity * (recipes.avgCost.get(id) ?? 0);
    }
    line.cost = cost;
    total += cost * numberOf(line.quantity);
  }
  return r3(total);
}

/** What the lines cost the shop when they were sold. */
export const stampedCost = (lines: StockLine[]): number =>
  r3(sumOf(lines.map(({ cost, quantity }) => numberOf(cost) * numberOf(quantity))));

async function estimatesOf(db: Driver, productIds: string[]): Promise<Map<string, number>> {
  const products = await allByIds<Pick<ProductRow, 'id' | 'cost'>>(
    db,
    productIds,
    ids => `SELECT id, cost FROM products WHERE cost > 0 AND id IN (${ids})`,
  );
  return new Map(products.map(({ id, cost }) => [id, cost]));
}

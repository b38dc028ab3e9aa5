import { numberOf } from '../../shared/money/fils';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import type { ChannelPriceRow, ProductRow } from '../db/rows';
import { linesOf, productIdOf, type StockLine, type StockLines } from './lines';

/**
 * Freezes how much of its recipe a typed price stands for: 2 dinars of a dish at 12 the kilo use a sixth. On a sales
 * channel that sells the kilo for 15, they use less. A factor that is there already was frozen when the line was sold,
 * and stays.
 */
export async function stampRecipeFactors(
  db: Driver,
  lines: StockLines,
  channelId?: string | null,
): Promise<void> {
  const typed = linesOf(lines).filter(needsFactor);
  if (typed.length === 0) return;
  const branch = await db.branchCatalogScope?.();
  const products = await allByIds<Pick<ProductRow, 'id' | 'price'> & { branch_price?: number | null }>(
    db,
    typed.map(productIdOf),
    ids => `SELECT products.id, products.price${branch?.select ?? ''}
              FROM products${branch?.join ?? ''}
             WHERE products.id IN (${ids})
               AND EXISTS (SELECT 1
                             FROM product_modifier_groups AS offered
                             JOIN modifier_groups AS g ON g.id = offered.group_id
                            WHERE offered.product_id = products.id
                              AND g.group_type = 'variable' AND g.recipe_scale_by_price = 1)`,
  );
  const channelPrices = await allByIds<ChannelPriceRow>(
    db,
    products.map(({ id }) => id),
    ids => `SELECT product_id, sales_channel_id, price FROM channel_prices WHERE product_id IN (${ids})`,
  );
  const ofSale = channelPrices.filter(({ sales_channel_id }) => sales_channel_id === channelId);
  const onChannel = new Map(ofSale.map(({ product_id, price }) => [product_id, price]));
  const priceOf = new Map(
    products.map(({ id, price, branch_price }) => [id, branch_price ?? (onChannel.get(id) || price)]),
  );
  for (const line of typed) {
    const price = priceOf.get(productIdOf(line)) ?? 0;
    if (price > 0) line.recipe_factor = Math.round((numberOf(line.basePrice) / price) * 1e6) / 1e6;
  }
}

const needsFactor = (line: StockLine) =>
  productIdOf(line) !== '' &&
  !(Number(line.recipe_factor) > 0) &&
  Boolean(line.manualPrice) &&
  numberOf(line.basePrice) > 0;

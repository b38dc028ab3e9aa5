import type { CatalogScope } from '../db/branches';
import type { Driver } from '../db/contract';
import type { ProductRow } from '../db/rows';
import type { ChannelPrices } from '../money/productPrices';

const EVERYWHERE: CatalogScope = { join: '', select: '', where: '1 = 1', stops: 'products' };

/** What a read of `products` adds to see them as this branch sells them. Only the hosted server has branches. */
export const branchScope = async (db: Driver) => (await db.branchCatalogScope?.()) ?? EVERYWHERE;

export type ScopedProduct = ProductRow & { branch_price?: number | null };
export type ShownProduct = ProductRow & { prices: ChannelPrices; by_weight: 0 | 1 };

/** A branch's own price holds for every kind of order, so no channel's price may beat it. */
export const hasBranchPrice = ({ branch_price }: ScopedProduct) => (branch_price ?? null) !== null;

export function withBranchPrice(
  product: ScopedProduct,
  prices: ChannelPrices = {},
): Omit<ShownProduct, 'by_weight'> {
  const { branch_price, ...shown } = product;
  return hasBranchPrice(product) ? { ...shown, price: branch_price!, prices: {} } : { ...shown, prices };
}

/** The categories with this branch's printers. A printer's name means something in one branch alone. */
export async function withBranchPrinters<Row extends { id: string }>(db: Driver, categories: Row[]) {
  const chosen = (await db.branchPrinters?.()) ?? {};
  return categories.map(category => ({ ...category, ...chosen[category.id] }));
}

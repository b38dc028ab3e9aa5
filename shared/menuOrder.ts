/** How the owner arranged the till's menu: category names, and the ids of the products of each category. */
export type MenuOrder = { categories: string[]; products: Record<string, string[]> };

const LAST = 1e9;

/** The place of each item; of one that is listed twice, the later. */
const ranksOf = (items: string[]) => new Map(items.map((item, rank) => [item, rank]));

/** Arranged categories first; the others follow as they come. */
export function applyMenuCategoryOrder<Row extends { name: string }>(
  rows: Row[],
  { categories }: MenuOrder,
): Row[] {
  if (categories.length === 0) return rows;
  const ranks = ranksOf(categories);
  const rankOf = ({ name }: Row) => ranks.get(String(name).trim()) ?? LAST;
  return [...rows].sort((a, b) => rankOf(a) - rankOf(b));
}

/** Whether products are arranged at all: most shops never do, and then nothing needs to be read or sorted. */
export const hasAnyProductOrder = (order: MenuOrder | null | undefined): boolean =>
  Object.keys(order?.products ?? {}).length > 0;

/**
 * Products by category and then as arranged. `categoryNames` are all categories as they are shown. Names are
 * compared as they stand, here and on the till's side, so that both sort a product the same.
 */
export function applyMenuProductOrder<Row extends { id: string; category: string }>(
  rows: Row[],
  order: MenuOrder,
  categoryNames: string[],
): Row[] {
  if (!hasAnyProductOrder(order)) return rows;
  const categoryRanks = ranksOf(categoryNames);
  const productRanks = new Map(
    Object.entries(order.products)
      .filter(([, ids]) => Array.isArray(ids))
      // From the end, so that of an id that is listed twice the first place counts.
      .map(([category, ids]) => [category, new Map(ids.map((id, rank) => [id, rank] as const).reverse())]),
  );
  return rows
    .map(row => ({
      row,
      category: categoryRanks.get(row.category) ?? LAST,
      product: productRanks.get(row.category)?.get(row.id) ?? LAST,
    }))
    .sort((a, b) => a.category - b.category || a.product - b.product)
    .map(({ row }) => row);
}

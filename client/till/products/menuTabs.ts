import type { MenuOrder } from '../../../shared/menuOrder';

/** The two tabs that are no categories; they always come first and never move. */
export const ALL = 'All';
export const BEST_SELLERS_KEY = '__best__';

export const isPseudoCategory = (key: string): boolean => key === ALL || key === BEST_SELLERS_KEY;

/**
 * The arrangement with the till's categories in a new order. A branch with a catalog of its own has others, which this
 * till doesn't show: they keep their places.
 */
export function withCategories(order: MenuOrder, shown: string[]): MenuOrder {
  const left = [...shown];
  const categories = order.categories.map(name => (shown.includes(name) && left.shift()) || name);
  return { ...order, categories: [...categories, ...left] };
}

/** The arrangement with the products of one category in a new order. */
export const withProducts = (order: MenuOrder, category: string, ids: string[]): MenuOrder => ({
  ...order,
  products: { ...order.products, [category]: ids },
});

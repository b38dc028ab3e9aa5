import type { MenuOrder } from '../../../shared/menuOrder';

/** The two tabs that are no categories; they always come first and never move. */
export const ALL = 'All';
export const BEST_SELLERS_KEY = '__best__';

export const isPseudoCategory = (key: string): boolean => key === ALL || key === BEST_SELLERS_KEY;

/** The arrangement with its categories, or the products of one of them, in a new order. */
export const withCategories = (order: MenuOrder, categories: string[]): MenuOrder => ({
  ...order,
  categories,
});
export const withProducts = (order: MenuOrder, category: string, ids: string[]): MenuOrder => ({
  ...order,
  products: { ...order.products, [category]: ids },
});

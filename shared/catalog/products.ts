import type { ListedProduct } from './lists';

/** GET /products?with_cost=1. A product without a recipe has no live figures. */
export type CostedProduct = ListedProduct & {
  description: string | null;
  image: string | null;
  cost: number | null;
  case_size: number | null;
  case_price: number | null;
  case_barcode: string | null;
  low_stock_threshold: number | null;
  tax_exempt: 0 | 1;
  tax_rate: number | null;
  /** By sales channel. */
  prices?: Record<string, number>;
  live_cost?: number | null;
  live_qty?: number | null;
};

/** Counts and totals name a category trimmed and without letter case. */
export const categoryKey = (name: string | null): string => (name ?? '').trim().toLowerCase();

export type ProductCounts = { total: number; by_category: Record<string, number> };
export type ProductStockTotals = { total_qty: number; qty_by_category: Record<string, number> };
/** One that has a level at which the owner wants to know of it. */
export type WatchedProduct = { id: string; name: string; threshold: number; stock: number; low: boolean };

/** A stored line of a product's or an option's recipe; `quantity` is in the item's own unit. */
export type RecipeLine = {
  inventory_id: string;
  name: string;
  unit: string;
  quantity: number;
  served_qty?: number | null;
};

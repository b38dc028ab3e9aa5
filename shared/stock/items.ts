import type { ListedStockItem } from '../catalog/lists';

/** A row of a page of GET /inventory. */
export type StockItem = ListedStockItem & {
  barcode?: string | null;
  min_level: number | null;
  par_level: number | null;
  /** Only on the web. */
  branch_id?: string;
  lastUpdated?: string | null;
  /** The same, as PostgreSQL spells it. */
  lastupdated?: string | null;
};

export const needsReorder = ({ quantity, min_level }: Pick<StockItem, 'quantity' | 'min_level'>): boolean =>
  min_level !== null && min_level > 0 && quantity <= min_level;

/** A carton or bag in which an item is bought. */
export type PurchasePack = {
  id: string;
  inventory_id: string;
  name: string;
  base_qty: number;
  /** Set when it was given as so many of another pack. */
  parent_pack_id: string | null;
  parent_qty: number | null;
  is_default: boolean;
};

/** GET /products/low-stock */
export type LowStockRow = { id: string; name: string; threshold: number; stock: number; low: boolean };

/** GET /products/expiring */
export type ExpiryBatch = {
  id: string;
  product_id: string;
  product_name: string;
  quantity: number;
  expiry_date: string;
  note: string | null;
  days_left: number;
  expired: boolean;
};

/** GET /stock-adjustments */
export type ListedAdjustment = {
  id: string;
  name: string | null;
  delta: number;
  reason: string;
  note: string | null;
  created_at: string;
};

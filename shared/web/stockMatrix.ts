/** A place that holds stock. `transit` is the hidden one where transferred goods lie while they travel. */
export type StockLocation = { id: string; name: string; type: 'store' | 'warehouse' | 'transit' };

/** `value` is the quantity at the item's average cost in that location. */
type StockCell = { quantity: number; value: number };

export type StockMatrixItem = {
  id: string;
  name: string;
  unit: string;
  category: string;
  /** A location without a stock row for the item has no cell. */
  by_location: Record<string, StockCell | undefined>;
  total_qty: number;
  total_value: number;
};

/** `GET /api/web/stock/matrix` */
export type StockMatrixReply = {
  locations: StockLocation[];
  items: StockMatrixItem[];
  /** Not `all`: the session works in one location, which is the only column. */
  scope: { all: boolean };
};

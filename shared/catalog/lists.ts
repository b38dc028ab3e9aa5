/** The rows of the lists that many pages choose from, as far as they read them. */

export type Category = {
  id: string;
  name: string;
  icon: string | null;
  color: string | null;
  printer_name: string | null;
  /** JSON. */
  extra_printers: string | null;
};

export type ListedProduct = {
  id: string;
  name: string;
  price: number;
  category: string;
  barcode: string | null;
};

export type ListedStockItem = {
  id: string;
  name: string;
  quantity: number;
  unit: string;
  avg_cost: number;
  category: string | null;
};

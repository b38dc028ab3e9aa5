/** The rows of the lists that many pages choose from, as far as they read them. */

export type ListedStockItem = {
  id: string;
  name: string;
  quantity: number;
  unit: string;
  avg_cost: number;
  category: string | null;
};

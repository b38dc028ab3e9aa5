type BranchCell = {
  /** Null follows the shared price. */
  price: number | null;
  /** Whether the branch carries the product. */
  available: boolean;
};

/** What a change leaves out stays as it is. */
export type BranchCatalogChange = Partial<BranchCell> & { branch_id: string; product_id: string };

export type BranchCatalogRow = {
  id: string;
  name: string;
  category: string;
  base_price: number | null;
  /** By branch. One that has no cell carries the product at the shared price. */
  cells: Record<string, BranchCell | undefined>;
};

export type BranchCatalogPage = {
  branches: { id: string; name: string }[];
  rows: BranchCatalogRow[];
  /** Over all pages. */
  total: number;
};

/** The most changes that one request carries. */
export const MOST_BRANCH_CHANGES = 500;

/** `PUT /api/web/branch-catalog` */
export type BranchCatalogRequest = { changes: BranchCatalogChange[] };

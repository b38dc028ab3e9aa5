/** A place of a business in the cloud: a branch that sells, or a warehouse. */
export type Location = {
  id: string;
  name: string;
  type: 'store' | 'warehouse';
  status: 'active' | 'suspended';
};

export const STAFF_FOOD_STORE = 'wh_staff_food';

/** A sign-in to the web back office. */
export type WebSession = {
  business_id?: string;
  businesses?: unknown[];
  /** Null, with an empty `branch_id`, while all locations are active. */
  location: Location | null;
  branch_id?: string;
  role?: string;
  role_perms?: Record<string, unknown>;
  /** `admin` marks a full administrator. */
  permissions?: string[];
};

export type BranchCatalogChange = {
  branch_id: string;
  product_id: string;
  /** Null follows the shared price. */
  price: number | null;
  available: boolean;
};

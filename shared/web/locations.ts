/** A place of a business in the cloud: a branch that sells, or a warehouse. */
export type Location = {
  id: string;
  name: string;
  type: 'store' | 'warehouse';
  status: 'active' | 'suspended';
};

/** `independent` is a separate shop, with products, stock and categories of its own. */
export type CatalogMode = 'shared' | 'independent';

/** Empty and null follow the business's settings. */
export type BranchPolicy = {
  tax_mode: '' | 'on' | 'off';
  tax_rate_override: number | null;
  service_mode: '' | 'on' | 'off';
  service_rate_override: number | null;
};

/** A row of the list of locations. An empty text prints the business's own. */
export type LocationRecord = Location &
  BranchPolicy & {
    catalog_mode: CatalogMode;
    address: string;
    phone: string;
    receipt_footer_text: string;
    print_name: string;
    created_at: string;
  };

/** Only the list of branches carries the pictures: every page asks for the list of locations. */
export type BranchRecord = LocationRecord & { logo_data_url: string; receipt_footer_image: string };

export type BranchChange = Partial<Omit<BranchRecord, 'id' | 'type' | 'catalog_mode' | 'created_at'>>;

export type CreatedLocation = LocationRecord & { inventory_seeded: number };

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

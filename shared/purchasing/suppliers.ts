export type Supplier = {
  id: string;
  name: string;
  phone: string;
  notes: string;
  opening_balance: number;
  active: 0 | 1;
  created_at: string;
  tax_registered: 0 | 1;
  tax_number: string;
  /** As on their last tax invoice. */
  prices_include_tax: 0 | 1;
  /** What the shop owes them; below 0 they hold money of the shop's. */
  balance: number;
};

export type SupplierPaid = { success: true; supplier: Supplier; duplicate?: true };

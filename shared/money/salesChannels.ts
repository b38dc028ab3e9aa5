/** A way to sell with its own prices: the counter, a delivery platform, the telephone. */
export type SalesChannel = {
  id: string;
  name: string;
  is_active: 0 | 1;
  is_default: 0 | 1;
  default_order_type: string;
  count_cash_immediately: 0 | 1;
  print_kitchen_ticket: 0 | 1;
  print_customer_receipt: 0 | 1;
  auto_complete_order: 0 | 1;
  /** null leaves it to the kind of channel. */
  require_customer_details: 0 | 1 | null;
};

/** GET /sales-channels, with what only the back office reads. */
export type ListedChannel = SalesChannel & { sort_order: number; settlement_account_id: string | null };

/** GET /settlement-accounts, as far as the screens read it. */
export type ListedAccount = { id: string; name: string; type: string; balance: number };

/** GET /settlement-accounts/:id/transactions. Amounts are positive; only an order raises what is owed. */
export type SettlementStatementRow = {
  id: string;
  type: string;
  amount: number;
  method: string | null;
  notes: string | null;
  channel_name: string;
  cashier_name: string | null;
  created_at: string;
};

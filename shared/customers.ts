/** A row of `GET /api/customers`, as far as the back office reads it. */
export type CustomerAccount = {
  id: string;
  name: string;
  phone: string | null;
  notes: string | null;
  /** Null for no limit. */
  credit_limit: number | null;
  active: 0 | 1;
  loyalty_points: number;
  /** What they owe; below 0 they have paid ahead. */
  balance: number;
};

export type LoyaltyRate =
  'loyalty_earn_rate' | 'loyalty_point_value' | 'loyalty_min_redeem' | 'loyalty_max_redeem_pct';

/** `GET /api/loyalty/summary`, as far as its card reads it. */
export type LoyaltySummary = {
  settings: Record<'loyalty_enabled' | LoyaltyRate, number> | null;
  earned: { points: number };
  redeemed: { points: number };
  outstanding_points: number;
  outstanding_value: number;
};

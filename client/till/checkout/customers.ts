import type { LoyaltyCustomer } from '../cart/sale';

/** A customer as the shop's list answers them. */
export type Customer = LoyaltyCustomer & {
  /** null for no limit. */
  credit_limit?: number | null;
  /** What they owe the shop. */
  balance?: number;
};

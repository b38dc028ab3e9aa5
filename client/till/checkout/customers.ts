import type { LoyaltyCustomer } from '../cart/sale';

/** A customer as the shop's list answers them. */
export type Customer = LoyaltyCustomer & {
  /** null for no limit. */
  credit_limit?: number | null;
  /** What they owe the shop. */
  balance?: number;
};

/** Whether a sale on account would pass what the owner allows this customer to owe. */
export const exceedsCreditLimit = ({ credit_limit, balance = 0 }: Customer, total: number): boolean =>
  typeof credit_limit === 'number' && balance + total > credit_limit + 0.001;

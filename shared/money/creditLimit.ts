import { EPS } from './fils';

type Account = { credit_limit?: number | null; balance?: number };

/** Whether buying for this amount would take the debt above what the shop allows. */
export function exceedsCreditLimit({ credit_limit, balance = 0 }: Account, amount: number): boolean {
  return typeof credit_limit === 'number' && balance + amount > credit_limit + 0.001 + EPS;
}

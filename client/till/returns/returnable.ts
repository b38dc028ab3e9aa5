import { phrase } from '../../i18n/language';
import type { FoundOrder } from './order';

/** How far back a sale can be found, today included. */
export const LOOKUP_DAYS = 31;

/** Why nothing of an order can be returned, for `t(…)`; null when it can. */
export function returnBlockLabel({ status, payment_status, payment_method }: FoundOrder): string | null {
  if (status === 'Cancelled') return phrase('Cancelled');
  // What is owed on a customer's account can be taken off it.
  const isOwed = payment_status === 'unpaid' && payment_method !== 'Credit';
  return isOwed ? phrase('Receivable') : null;
}

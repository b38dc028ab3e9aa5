import { phrase } from '../../i18n/language';
import type { FoundOrder, ReturnableOrder } from './order';

/** How far back a sale can be found, today included. */
export const LOOKUP_DAYS = 31;

/** Owed by a platform or through a payment method; a customer's own account is another matter. */
export const isReceivable = ({ payment_status, payment_method }: ReturnableOrder): boolean =>
  payment_status === 'unpaid' && payment_method !== 'Credit';

/** Why nothing of an order can be returned, for `t(…)`; null when it can. */
export function returnBlockLabel(order: FoundOrder): string | null {
  if (order.status === 'Cancelled') return phrase('Cancelled');
  return isReceivable(order) ? phrase('Receivable') : null;
}

import { isOneOf } from '../oneOf';

/** Where an order is in its work. Whether its money is in stands apart, in `payment_status`. */
const ORDER_STATUSES = ['Pending', 'Preparing', 'Ready', 'OutForDelivery', 'Completed', 'Cancelled'] as const;
export type OrderStatus = (typeof ORDER_STATUSES)[number];
export const isOrderStatus = isOneOf(ORDER_STATUSES);
export type PaymentStatus = 'paid' | 'unpaid';

/**
 * Whether an unpaid order is finished all the same: its money is on a customer's account, or somebody else owes
 * it. Told by its shape, because the method's name may be the owner's own word; open bills have none.
 */
export function isClosedUnpaid(
  order: { status: string; payment_method?: string | null } | null | undefined,
): boolean {
  return order?.status === 'Completed' && (order.payment_method ?? '').trim() !== '';
}

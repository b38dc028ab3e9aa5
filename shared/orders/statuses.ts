import { isOneOf } from '../oneOf';

/** Where an order is in its work. Whether its money is in stands apart, in `payment_status`. */
const ORDER_STATUSES = ['Pending', 'Preparing', 'Ready', 'OutForDelivery', 'Completed', 'Cancelled'] as const;
export type OrderStatus = (typeof ORDER_STATUSES)[number];
export const isOrderStatus = isOneOf(ORDER_STATUSES);
export type PaymentStatus = 'paid' | 'unpaid';

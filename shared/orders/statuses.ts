/** Where an order is in its work. Whether its money is in stands apart, in `payment_status`. */
export const ORDER_STATUSES = [
  'Pending',
  'Preparing',
  'Ready',
  'OutForDelivery',
  'Completed',
  'Cancelled',
] as const;
export type OrderStatus = (typeof ORDER_STATUSES)[number];
export type PaymentStatus = 'paid' | 'unpaid';

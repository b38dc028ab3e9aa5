import type { FoundOrder } from '../../../shared/orders/log';

/** An order as the lists give it, with what a return needs. */
export type ReturnableOrder = Pick<
  FoundOrder,
  'id' | 'order_seq' | 'total' | 'payment_method' | 'payment_status' | 'tax_rate' | 'items'
>;

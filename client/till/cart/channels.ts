import { normalizeOrderType, type OrderType } from '../../../shared/orders/orderTypes';

/** A way to sell with its own prices: the counter, a delivery platform, the telephone. */
export type SalesChannel = {
  id: string;
  name: string;
  is_active: 0 | 1;
  is_default: 0 | 1;
  default_order_type: string;
  count_cash_immediately: 0 | 1;
  print_kitchen_ticket: 0 | 1;
  print_customer_receipt: 0 | 1;
  auto_complete_order: 0 | 1;
  /** null leaves it to the kind of channel. */
  require_customer_details: 0 | 1 | null;
};

/** It keeps the money and settles later; its orders are done as soon as they are booked. */
export const isPlatformChannel = (channel: SalesChannel | undefined): boolean =>
  Boolean(channel?.auto_complete_order && !channel.count_cash_immediately);

export function channelRequiresCustomerDetails(channel: SalesChannel | undefined): boolean {
  if (channel && channel.require_customer_details !== null) return Boolean(channel.require_customer_details);
  return !isPlatformChannel(channel);
}

export const channelOrderType = (channel: SalesChannel | undefined): OrderType =>
  normalizeOrderType(channel?.default_order_type) ?? 'dine_in';

import type { KitchenNews } from './kitchen';
import type { OrderLine } from './orders/lines';

/** What a guest has sent from their phone. It is a request: nothing is booked until someone accepts it. */
export type SelfOrder = {
  id: string;
  /** What the guest can read out at the counter. */
  code: string;
  table_id: string;
  table_name: string;
  items: OrderLine[];
  total: number;
  note: string;
  customer_name: string;
  customer_phone: string;
  delivery_address: string;
  fulfillment: string;
  status: string;
  placed_at: string;
};

export type ServiceCall = {
  id: string;
  table_id: string;
  table_name: string;
  kind: string;
  placed_at: string;
  created_at: string;
};

/** GET /self-orders/pending. A thin till that cannot reach its cloud leaves out the last two. */
export type SelfOrderInboxReply = {
  orders: SelfOrder[];
  calls: ServiceCall[];
  enabled: boolean;
  waiter_call_enabled: boolean;
  home_order_enabled: boolean;
  alert_seconds?: number;
  shift_open?: boolean;
};

/** POST /self-orders/:id/accept */
export type AcceptReply = KitchenNews & {
  success: true;
  orderId: string;
  appended?: boolean;
  already?: true;
};

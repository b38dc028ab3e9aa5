import type { DoneReply } from '../replies';

type ChannelSwitch =
  'count_cash_immediately' | 'print_kitchen_ticket' | 'print_customer_receipt' | 'auto_complete_order';

/** A way to sell with its own prices: the counter, a delivery platform, the telephone. */
export type SalesChannel = Record<ChannelSwitch, 0 | 1> & {
  id: string;
  name: string;
  is_active: 0 | 1;
  is_default: 0 | 1;
  default_order_type: string;
  /** null leaves it to the kind of channel. */
  require_customer_details: 0 | 1 | null;
  sort_order: number;
  settlement_account_id: string | null;
};

/** `POST /api/sales-channels`, `PUT /api/sales-channels/:id`. A new channel, or what is changed of one. */
export type SalesChannelRequest = Partial<Record<ChannelSwitch | 'is_active', boolean>> & {
  name?: string;
  default_order_type?: string;
  /** "auto" leaves it to the kind of channel. */
  require_customer_details?: string;
  sort_order?: number;
  settlement_account_id?: string;
  set_default?: true;
};
export type SalesChannelReply = DoneReply & Pick<SalesChannel, 'id' | 'is_default'>;

/** `POST /api/sales-channels/copy-prices`. Every price that one channel has of its own goes to the other. */
export type CopyPricesRequest = { from_channel_id: string; to_channel_id: string };
export type CopyPricesReply = DoneReply & { copied: number };

/** `PUT /api/sales-channels/:id/prices`, by product. */
export type ChannelPricesRequest = { prices: Record<string, number> };
export type ChannelPricesReply = DoneReply & {
  channel_id: string;
  channel_name: string;
  is_default_channel: boolean;
  updated: number;
  skipped: { product_id: string; reason: 'bad_price' | 'not_found' }[];
};

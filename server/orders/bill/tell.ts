import type { OrderRow } from '../../db/rows';

/** Names a bill's envelope; `event` makes it this one among the bill's others. */
export const billEvent = ({ id, order_seq }: OrderRow, event: string) => ({
  event_id: `${id}:${event}`,
  order_id: id,
  order_seq,
});

export const billReply = ({ order_seq, table_name }: OrderRow, total: number) =>
  ({ success: true, total, orderSeq: order_seq, table_name: table_name ?? '' }) as const;

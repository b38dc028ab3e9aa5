import type { Driver } from '../../db';
import type { OrderRow } from '../../db/rows';
import { emitEvent } from '../../sync/ledger';

/** Tells the cloud of a change to a numbered bill. `event` makes it this one among the bill's others. */
export function emitBillEvent(db: Driver, bill: OrderRow, kind: string, event: string, details: object) {
  const { id: order_id, order_seq } = bill;
  const payload = { order_id, ...details, order_seq };
  return emitEvent(db, { kind, event_id: `${order_id}:${event}`, order_id, order_seq, payload });
}

export const billReply = ({ order_seq, table_name }: OrderRow, total: number) =>
  ({ success: true, total, orderSeq: order_seq, table_name: table_name ?? '' }) as const;

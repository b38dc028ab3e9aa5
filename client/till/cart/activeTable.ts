import { numberOf } from '../../../shared/money/fils';
import type { Bill } from '../../../shared/orders/bill';
import type { OrderLine } from '../../../shared/orders/lines';
import { normalizeOrderType, type OrderType } from '../../../shared/orders/orderTypes';
import { lineKeys } from '../../../shared/orders/sentLines';

/** The table or pickup order that the cart's lines are sent to, instead of being paid at the counter. */
export type ActiveTable = {
  kind: 'table' | 'pickup';
  /** '' for a pickup order. */
  tableId: string;
  /** Or what the pickup order is called. */
  tableName: string;
  /** null until a table's first round is sent. */
  orderId: string | null;
  /** null on a pickup order follows the sales channel. */
  orderType: OrderType | null;
  guestCount?: number;
  zone?: string;
  waiterName?: string;
  customerName?: string;
  /** What is on the bill already. */
  existingTotal?: number;
  billPrinted?: boolean;
};

/** A line that is on the bill already; `sentIndex` is its place there. */
export type SentLine = OrderLine & { sentIndex: number; cartKey: string };

export function markSentLines({ items }: Pick<Bill, 'items'>): SentLine[] {
  const keys = lineKeys(items);
  return items.map((line, sentIndex) => ({ ...line, sentIndex, cartKey: `sent:${keys[sentIndex]}` }));
}

/** The lines after it move up, here as on the server. */
export const withoutSentLine = (lines: SentLine[], { cartKey }: SentLine): SentLine[] =>
  lines.filter(line => line.cartKey !== cartKey).map((line, sentIndex) => ({ ...line, sentIndex }));

export function activeTableOf(table: { id: string; name: string; zone?: string | null }): ActiveTable {
  const { id: tableId, name: tableName, zone } = table;
  return { kind: 'table', tableId, tableName, zone: zone?.trim(), orderId: null, orderType: 'dine_in' };
}

export const activePickupOf = (bill: Bill, tableName: string): ActiveTable => ({
  kind: 'pickup',
  tableId: '',
  tableName,
  orderId: bill.id,
  orderType: normalizeOrderType(bill.order_type),
});

/** The same table as its bill stands now. It may have been moved to another table since. */
export const withBill = (table: ActiveTable, bill: Bill): ActiveTable => ({
  ...table,
  ...(bill.table_id && bill.table_id !== table.tableId && movedTo(bill.table_id, bill.table_name ?? '')),
  orderId: bill.id,
  guestCount: numberOf(bill.guest_count),
  waiterName: bill.waiter_name ?? '',
  customerName: bill.customer_name ?? '',
  existingTotal: numberOf(bill.total),
  billPrinted: Boolean(bill.bill_printed_at),
});

/** The same table as the server names it now; of another one the till does not know the hall. */
export const withTableName = (table: ActiveTable, tableName = ''): ActiveTable =>
  table.kind === 'pickup' || !tableName || tableName === table.tableName
    ? table
    : { ...table, tableName, zone: undefined };

const movedTo = (tableId: string, tableName: string) => ({ tableId, tableName, zone: undefined });

/** Whether both name one bill, or one table that has no bill yet. */
export const isSameTable = (one: ActiveTable | null, other: ActiveTable): boolean =>
  one !== null && (one.orderId ? one.orderId === other.orderId : one.tableId === other.tableId);

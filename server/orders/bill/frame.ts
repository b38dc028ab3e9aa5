import type { Request } from 'express';
import { parseJson } from '../../../shared/json';
import { EPS, numberOf, r3, sumOf } from '../../../shared/money/fils';
import type { BillDiscountChange, RebuiltOrderMoney } from '../../../shared/money/reprice';
import type { OrderLine } from '../../../shared/orders/lines';
import type { WaiterSession } from '../../access/deviceSessions';
import { giveBackUnusedPoints } from '../../customers/pointReversals';
import type { Driver } from '../../db';
import { updateRow } from '../../db/row';
import type { OrderRow } from '../../db/rows';
import { readFields, readOptionalNumber } from '../../http/body';
import { httpError } from '../../http/errors';
import { isDeviceReplay } from '../../shifts/scope';
import { emitEvent } from '../../sync/ledger';
import { assertNotFiled } from '../frozen';
import { isStillOpen, sharesOf } from '../openBill';
import { moneyColumns, rebuildOrderMoney } from '../reprice';

/*
 * What every operation on an open bill stands on. It runs in one transaction, takes one bill with `openBill` or
 * locks several with `lockBills`, and writes changed lines or discounts with `repriceBill`.
 */

/** Always in the order of their ids: two operations that cross the same bills must not wait for each other. */
export async function lockBills(db: Driver, ...ids: string[]): Promise<void> {
  for (const id of ids.toSorted()) await db.seqLock?.(`order:${id}`);
}

/** An open bill whose lock is held; none when it is closed or does not exist. */
export async function lockedBill(db: Driver, id: string): Promise<OrderRow | undefined> {
  const order = await db.get<OrderRow>('SELECT * FROM orders WHERE id = ?', id);
  return order && (await isStillOpen(db, order)) ? order : undefined;
}

export type TableBill = OrderRow & { table_id: string; table_name: string };

/** The same when it sits on a table. */
export async function tableBill(db: Driver, id: string): Promise<TableBill | undefined> {
  const bill = await lockedBill(db, id);
  return bill?.table_id ? { ...bill, table_id: bill.table_id, table_name: bill.table_name ?? '' } : undefined;
}

const GONE = {
  order: 'الطلب غير موجود أو مُغلق.',
  source: 'الطلب المصدر غير موجود أو مُغلق.',
  target: 'الطلب الهدف غير موجود أو مُغلق.',
};
export const billGone = (which: keyof typeof GONE) => httpError(404, GONE[which], 'order_closed');

/** The guests have the paper in their hands; what is on it is the cashier's to change. */
export function refusePrintedToWaiter(session: WaiterSession | null, ...bills: OrderRow[]): void {
  if (session && bills.some(bill => bill.bill_printed_at)) {
    throw httpError(409, 'The bill was printed — additions must go through the cashier.', 'bill_printed');
  }
}

/** Lines that cannot be read are never written over: they would be lost, and their money would stay. */
export function linesOfBill({ items }: Pick<OrderRow, 'items'>): OrderLine[] {
  const lines = items === '' ? [] : parseJson(items);
  if (!Array.isArray(lines)) throw httpError(500, 'تعذّر قراءة أصناف الطلب.', 'bad_items');
  return lines;
}

export const changeBill = (db: Driver, { id }: OrderRow, columns: Partial<OrderRow>) =>
  updateRow(db, 'orders', id, columns);

/**
 * What a till made of a bill, where the cloud repeats the change: by now the cloud's settings may be others. Null
 * for every other request, and for a till that does not say.
 */
export function totalOnTill(req: Request, field = 'bill_total'): number | null {
  const total = isDeviceReplay(req) ? readOptionalNumber(readFields(req.body)[field]) : null;
  return total !== null && total >= 0 ? total : null;
}

type Repricing = {
  /** The bill's lines from now on; without them they stay. */
  lines?: OrderLine[];
  discount?: BillDiscountChange;
  /** See `totalOnTill`. */
  onTill?: number | null;
  /** What the cashier reads when guests have paid more than the new total; a bill that only grows needs none. */
  belowPaid?: string;
};

export const BELOW_PAID_AFTER_DISCOUNT_AR = 'الإجمالي بعد الخصم أقل من المدفوع مسبقاً على هذه الفاتورة.';

/** Prices a bill again and writes it. A pre-bill that was printed no longer holds. */
export async function repriceBill(
  db: Driver,
  bill: OrderRow,
  { lines, discount, onTill, belowPaid }: Repricing,
): Promise<RebuiltOrderMoney> {
  assertNotFiled(bill);
  const rebuilt = await rebuildOrderMoney(db, bill, lines ?? linesOfBill(bill), discount);
  const money = { ...rebuilt, total: onTill ?? rebuilt.total };
  if (belowPaid && money.total < (await sharesOf(db, bill.id)).paid - 0.005 - EPS) {
    throw httpError(409, belowPaid, 'total_below_paid');
  }
  const goods = lines && { items: JSON.stringify(lines), cogs_total: stampedCost(lines) };
  const points = await giveBackUnusedPoints(db, bill, money.beforePoints);
  await changeBill(db, bill, { ...moneyColumns(money), ...goods, ...points, bill_printed_at: '' });
  return money;
}

/** What the lines cost the shop when they were sold. */
export const stampedCost = (lines: OrderLine[]): number =>
  r3(sumOf(lines.map(({ cost, quantity }) => numberOf(cost) * numberOf(quantity))));

/** Tells the cloud of a change to a numbered bill. `event` makes it this one among the bill's others. */
export function emitBillEvent(db: Driver, bill: OrderRow, kind: string, event: string, details: object) {
  const { id: order_id, order_seq } = bill;
  const payload = { order_id, ...details, order_seq };
  return emitEvent(db, { kind, event_id: `${order_id}:${event}`, order_id, order_seq, payload });
}

export const billReply = ({ order_seq, table_name }: OrderRow, total: number) =>
  ({ success: true, total, orderSeq: order_seq, table_name: table_name ?? '' }) as const;

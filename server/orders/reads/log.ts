import { groupedBy } from '../../../shared/groupedBy';
import { parseJsonArray } from '../../../shared/json';
import type { OrderLine } from '../../../shared/orders/lines';
import type { PaymentPart } from '../../../shared/orders/payments';
import type { Driver, SqlValue } from '../../db';
import { allByIds } from '../../db/bulk';
import type { OrderRow } from '../../db/rows';
import { httpError } from '../../http/errors';
import { endOfLocalDay, startOfLocalDay } from '../../localDays';
import { getOpenDay } from '../../shifts/days';

/** Which orders the log shows. A day in it is one of the shop's. */
type LogFilter = { currentDay: boolean; from: string | null; until: string | null };

export function readLogFilter(query: Record<string, unknown>): LogFilter {
  const { business_day, date, startDate, endDate } = query;
  if (business_day === 'current') return { currentDay: true, from: null, until: null };
  const [first, last] = date ? [date, date] : [startDate, endDate];
  const from = first ? startOfLocalDay(String(first)) : null;
  const until = last ? endOfLocalDay(String(last)) : null;
  if ((first && !from) || (last && !until)) throw httpError(400, 'Dates are written as YYYY-MM-DD.');
  return { currentDay: false, from, until };
}

const LISTED = `
  o.id, o.order_seq, o.total, o.date, o.payment_method, o.cashier_id, o.cashier_name, o.customer_name, o.items,
  o.customer_phone, o.delivery_address, o.due_at, o.discount_total, o.promotion_discount,
  o.service_charge_total, o.jofotara_status, o.jofotara_uuid, o.jofotara_qr, o.jofotara_invoice_number,
  o.jofotara_error, o.sales_channel_id, o.status, o.payment_status, o.order_type, o.table_name,
  o.cancelled_at, o.cancelled_by, o.cancel_reason`;

type ListedRow = Pick<OrderRow, 'id' | 'date' | 'items'> & Record<string, unknown>;

const PIECE = 250;

/** Hands over the orders of the log, newest first, piece by piece. */
export async function eachLoggedOrder(
  db: Driver,
  filter: LogFilter,
  take: (orders: unknown[]) => void,
): Promise<void> {
  const conditions: string[] = [];
  const params: SqlValue[] = [];
  const where = (condition: string, ...values: SqlValue[]) => {
    conditions.push(condition);
    params.push(...values);
  };
  if (filter.currentDay) where('o.business_day_id = ?', await currentDayId(db));
  if (filter.from) where('o.date >= ?', filter.from);
  if (filter.until) where('o.date < ?', filter.until);

  for (let last: ListedRow | undefined; ; ) {
    const after = last ? ['o.date <= ? AND (o.date < ? OR o.id < ?)'] : [];
    const all = [...conditions, ...after];
    const orders = await db.all<ListedRow>(
      `SELECT ${LISTED}, c.name AS sales_channel_name, a.name AS settlement_account_name,
              COALESCE((SELECT SUM(r.amount) FROM order_returns r WHERE r.order_id = o.id), 0) AS refunded
         FROM orders o
         LEFT JOIN sales_channels c ON c.id = o.sales_channel_id
         LEFT JOIN settlement_accounts a ON a.id = c.settlement_account_id
        ${all.length > 0 ? `WHERE ${all.join(' AND ')}` : ''}
        ORDER BY o.date DESC, o.id DESC LIMIT ${PIECE}`,
      last ? [...params, last.date, last.date, last.id] : params,
    );
    take(await withPayments(db, orders));
    last = orders.at(-1);
    if (orders.length < PIECE) return;
  }
}

/** The open business day; between two days the last one, so that the log does not empty when the day ends. */
async function currentDayId(db: Driver): Promise<string | null> {
  const day =
    (await getOpenDay(db)) ??
    (await db.get<{ id: string }>('SELECT id FROM business_days ORDER BY opened_at DESC LIMIT 1'));
  return day?.id ?? null;
}

async function withPayments(db: Driver, orders: ListedRow[]) {
  const payments = await allByIds<PaymentPart & { order_id: string }>(
    db,
    orders.map(order => order.id),
    ids => `SELECT order_id, method, amount FROM order_payments WHERE order_id IN (${ids}) ORDER BY id`,
  );
  const paymentsOf = groupedBy(payments, payment => payment.order_id);
  return orders.map(order => ({
    ...order,
    items: parseJsonArray<OrderLine>(order.items),
    payments: (paymentsOf.get(order.id) ?? []).map(({ method, amount }) => ({ method, amount })),
  }));
}

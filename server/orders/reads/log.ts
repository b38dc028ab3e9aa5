import { groupedBy } from '../../../shared/groupedBy';
import { parseJsonArray } from '../../../shared/json';
import type { OrderLine } from '../../../shared/orders/lines';
import { type LoggedOrder, matchesSearch } from '../../../shared/orders/log';
import type { PaymentPart } from '../../../shared/orders/payments';
import { allByIds } from '../../db/bulk';
import { branchColumn, type Driver } from '../../db/contract';
import { withSubscribers } from '../../subscriptions/holders';
import { type LogFilter, logConditions } from './logFilter';

const LISTED = `
  o.id, o.order_seq, o.total, o.date, o.payment_method, o.cashier_id, o.cashier_name, o.customer_name, o.items,
  o.customer_phone, o.delivery_address, o.due_at, o.discount_total, o.promotion_discount,
  o.service_charge_total, o.jofotara_status, o.jofotara_uuid, o.jofotara_qr, o.jofotara_invoice_number,
  o.jofotara_error, o.sales_channel_id, o.settlement_account_id, o.status, o.payment_status, o.order_type, o.table_name,
  o.cancelled_at, o.cancelled_by, o.cancel_reason, o.loyalty_discount, o.loyalty_points_used,
  o.tax_rate, o.tip_amount`;

type ListedRow = Omit<LoggedOrder, 'items' | 'payments'> & { items: string };

/** A screen's page is in the first piece. The next are larger, as a search goes through all customers for each. */
const [FIRST_PIECE, NEXT_PIECE] = [250, 1000];

/** Hands over the orders of the log, newest first, piece by piece, until `isOver` says that nobody waits for more. */
export async function eachLoggedOrder(
  db: Driver,
  filter: LogFilter,
  take: (orders: LoggedOrder[]) => void,
  isOver = () => false,
): Promise<void> {
  const { where, params } = await logConditions(db, filter);
  const branch = await branchColumn(db, 'orders', 'o');
  const end = filter.offset + (filter.limit ?? Number.POSITIVE_INFINITY);
  let found = 0;
  for (let last: ListedRow | undefined; found < end && !isOver(); ) {
    const piece = last ? NEXT_PIECE : FIRST_PIECE;
    const rows = await db.all<ListedRow>(
      `SELECT ${LISTED}${branch}, c.name AS sales_channel_name, a.name AS settlement_account_name,
              k.name AS account_name, k.phone AS account_phone,
              COALESCE((SELECT SUM(r.amount) FROM order_returns r WHERE r.order_id = o.id), 0) AS refunded
         FROM orders o
         LEFT JOIN sales_channels c ON c.id = o.sales_channel_id
         LEFT JOIN settlement_accounts a ON a.id = COALESCE(o.settlement_account_id, c.settlement_account_id)
         LEFT JOIN customers k ON k.id = o.customer_id
        WHERE ${where} ${last ? 'AND o.date <= ? AND (o.date < ? OR o.id < ?)' : ''}
        ORDER BY o.date DESC, o.id DESC LIMIT ${piece}`,
      last ? [...params, last.date, last.date, last.id] : params,
    );
    const read = rows.map(row => ({ ...row, items: parseJsonArray<OrderLine>(row.items) }));
    const orders = (await withSubscribers(db, read)).filter(order => matchesSearch(order, filter.search));
    take(await withPayments(db, orders.slice(Math.max(0, filter.offset - found), end - found)));
    found += orders.length;
    last = rows.at(-1);
    if (rows.length < piece) return;
  }
}

async function withPayments(db: Driver, orders: Omit<LoggedOrder, 'payments'>[]): Promise<LoggedOrder[]> {
  const payments = await allByIds<PaymentPart & { order_id: string }>(
    db,
    orders.map(order => order.id),
    ids => `SELECT order_id, method, amount FROM order_payments WHERE order_id IN (${ids}) ORDER BY id`,
  );
  const paymentsOf = groupedBy(payments, payment => payment.order_id);
  return orders.map(order => ({
    ...order,
    payments: (paymentsOf.get(order.id) ?? []).map(({ method, amount }) => ({ method, amount })),
  }));
}

import { MINUTE_MS } from '../../server/clock';
import type { Driver } from '../../server/db/contract';
import { insertRow } from '../../server/db/row';
import { r3, sumOf } from '../../shared/money/fils';
import { refundOf } from '../../shared/money/refunds';
import { taxInclusiveTotal } from '../../shared/money/tax';
import { customers, staff } from '../menu';
import type { Chance, Line } from './cart';

/** A shift at work; `cash` is what should lie in its drawer. */
export type Drawer = {
  shift_id: string;
  business_day_id: string;
  by: { cashier_id: string; cashier_name: string };
  cash: number;
};

export type Trade = { db: Driver; chance: Chance; fillCart(): Line[]; ratePct: number };

export const DELIVERY_APP = 'past-delivery-app';

const WAITERS = ['يوسف', 'هبة', 'مالك'];
const VOID_REASONS = ['الزبون غيّر رأيه', 'خطأ في الإدخال', 'طلب مكرر'];
const RETURN_REASONS = ['وصل باردًا', 'صنف غلط', 'الطعم غير مناسب', ''];

export const iso = (time: number) => new Date(time).toISOString();

type Sold = Awaited<ReturnType<typeof writeOrder>>;

/** One sale, with its payment and with what now and then follows it. */
export async function writeSale(
  trade: Trade,
  drawer: Drawer,
  order_seq: number,
  time: number,
): Promise<void> {
  const sold = await writeOrder(trade, drawer, order_seq, time);
  if (trade.chance.happens(0.02)) return cancel(trade, sold);
  await pay(trade, drawer, sold);
  if (sold.table && trade.chance.happens(0.05)) await noteMove(trade, sold);
  if (!sold.owed && trade.chance.happens(0.025)) await giveBack(trade, drawer, sold);
}

async function writeOrder(
  { db, chance, fillCart, ratePct }: Trade,
  drawer: Drawer,
  order_seq: number,
  time: number,
) {
  const id = `${drawer.business_day_id}-${order_seq}`;
  const lines = fillCart();
  const order_type = chance.pick(['dine_in', 'dine_in', 'takeaway', 'takeaway', 'takeaway', 'delivery']);
  const table = order_type === 'dine_in' ? chance.whole(1, 12) : 0;
  const byApp = order_type === 'delivery' && chance.happens(0.5);
  const customer = !byApp && chance.happens(0.06) ? chance.whole(0, customers.length - 1) : null;
  // The first two customers have an account.
  const onCredit = customer !== null && customer < 2 && !table && chance.happens(0.25);
  const paidBy = chance.pick(['Cash', 'Cash', 'Cash', 'Cash', 'Card', 'Card', 'Wallet', 'Mixed']);
  const method = byApp ? 'ChannelCredit' : onCredit ? 'Credit' : paidBy;
  const owed = byApp || onCredit;

  const goods = sumOf(lines.map(({ price, quantity }) => price * quantity));
  const orderDiscount = chance.happens(0.06) ? r3(goods * chance.pick([0.1, 0.15, 0.25])) : 0;
  const promoDiscount = goods > 10 && chance.happens(0.2) ? 1 : 0;
  const serviceCharge = table ? r3((goods - orderDiscount - promoDiscount) * 0.05) : 0;
  const total = taxInclusiveTotal(lines, { orderDiscount, promoDiscount, serviceCharge, ratePct });
  const tip = table && chance.happens(0.3) ? chance.pick([0.25, 0.5, 1, 2]) : 0;
  const tip_method = tip ? chance.pick(['Cash', 'Cash', 'Card']) : '';
  const customer_id = customer === null ? null : `customer${customer}`;
  await insertRow(db, 'orders', {
    id,
    order_seq,
    date: iso(time),
    items: JSON.stringify(lines),
    total,
    order_type,
    payment_method: method,
    payment_status: owed ? 'unpaid' : 'paid',
    sales_channel_id: byApp ? DELIVERY_APP : 'sc_restaurant',
    shift_id: drawer.shift_id,
    business_day_id: drawer.business_day_id,
    ...drawer.by,
    customer_id,
    customer_name: customer === null ? '' : customers[customer]!.name,
    cogs_total: r3(sumOf(lines.map(({ cost, quantity }) => cost * quantity))),
    discount_total: orderDiscount,
    promotion_discount: promoDiscount,
    service_charge_total: serviceCharge,
    tax_rate: ratePct,
    tip_amount: tip,
    tip_method,
    ...(table > 0 && {
      table_id: `table${table - 1}`,
      table_name: String(table),
      guest_count: chance.whole(1, 4),
      waiter_name: chance.pick(WAITERS),
      bill_printed_at: iso(time + chance.whole(15, 70) * MINUTE_MS),
    }),
  });
  return {
    id,
    time,
    lines,
    total,
    method,
    owed,
    table,
    customer_id,
    cashTip: tip_method === 'Cash' ? tip : 0,
  };
}

async function cancel({ db, chance }: Trade, { id, time }: Sold): Promise<void> {
  await db.run(
    "UPDATE orders SET status = 'Cancelled', cancelled_at = ?, cancelled_by = ?, cancel_reason = ? WHERE id = ?",
    [iso(time + MINUTE_MS), chance.pick(staff).name, chance.pick(VOID_REASONS), id],
  );
}

async function pay({ db }: Trade, drawer: Drawer, sold: Sold): Promise<void> {
  const { id: order_id, total, method } = sold;
  const created_at = iso(sold.time);
  if (method === 'Credit') {
    const debt = {
      id: order_id,
      customer_id: sold.customer_id!,
      type: 'sale',
      amount: total,
      order_id,
      created_at,
    };
    await insertRow(db, 'customer_transactions', { ...debt, ...drawer.by, shift_id: drawer.shift_id });
  }
  if (sold.owed) return;
  const half = r3(total / 2);
  const parts = method === 'Mixed' ? { Cash: half, Card: r3(total - half) } : { [method]: total };
  for (const [method, amount] of Object.entries(parts)) {
    await insertRow(db, 'order_payments', {
      id: `${order_id}-${method}`,
      order_id,
      method,
      amount,
      created_at,
    });
  }
  drawer.cash += (parts.Cash ?? 0) + sold.cashTip;
}

async function noteMove({ db, chance }: Trade, { id, table, time }: Sold): Promise<void> {
  const from = (table % 12) + 1;
  await insertRow(db, 'table_moves', {
    id,
    order_id: id,
    from_table_id: `table${from - 1}`,
    from_table_name: String(from),
    to_table_id: `table${table - 1}`,
    to_table_name: String(table),
    moved_by_name: chance.pick(WAITERS),
    created_at: iso(time + MINUTE_MS),
  });
}

/** One unit of the first line comes back. */
async function giveBack({ db, chance, ratePct }: Trade, drawer: Drawer, sold: Sold): Promise<void> {
  const { id, total, lines } = sold;
  const { id: product, name, price, cost } = lines[0]!;
  const amount = refundOf({
    total,
    lines,
    shopRate: ratePct,
    returned: {},
    refundable: total,
    chosen: { 0: 1 },
  })!;
  const method = sold.method === 'Mixed' ? 'Cash' : sold.method;
  await insertRow(db, 'order_returns', {
    id,
    order_id: id,
    items: JSON.stringify([{ index: 0, id: product, name, price, quantity: 1, cost }]),
    amount,
    method,
    reason: chance.pick(RETURN_REASONS),
    ...drawer.by,
    shift_id: drawer.shift_id,
    business_day_id: drawer.business_day_id,
    created_at: iso(sold.time + MINUTE_MS),
  });
  await db.run('UPDATE orders SET cogs_total = cogs_total - ? WHERE id = ?', cost, id);
  if (method === 'Cash') drawer.cash -= amount;
}

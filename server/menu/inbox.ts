import type { SelfOrder, SelfOrderInboxReply, ServiceCall } from '../../shared/guestOrders';
import { parseJsonArray } from '../../shared/json';
import { HOUR_MS, MINUTE_MS, nowMs, sqliteTime } from '../clock';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import type { MenuConfigRow, SelfOrderRow } from '../db/rows';
import { isOpenSql } from '../sales/standing';
import { openShifts } from '../shifts/queries';
import { acceptWindowOf, getConfig } from './config';

const LISTED_FOR_MS = 12 * HOUR_MS;
/** So that the cashier sees that guests have tried. Those that wait are always listed. */
const MOST_EXPIRED = 30;

/** A time that cannot be read counts as fresh. */
export const isTooOld = (placedAt: string, config: MenuConfigRow): boolean =>
  nowMs() - Date.parse(placedAt) > acceptWindowOf(config) * MINUTE_MS;

export async function readInbox(db: Driver): Promise<SelfOrderInboxReply> {
  const config = await getConfig(db);
  await expireOldOrders(db, config);
  const since = sqliteTime(nowMs() - LISTED_FOR_MS);
  const orders = await db.all<SelfOrder>(
    `SELECT id, code, table_id, table_name, items, total, note, customer_name, customer_phone, delivery_address,
            fulfillment, status, placed_at
       FROM self_orders
      WHERE received_at >= ? AND (status = 'pending' OR id IN (
              SELECT id FROM self_orders WHERE status = 'expired' AND received_at >= ?
               ORDER BY received_at DESC LIMIT ${MOST_EXPIRED}))
      ORDER BY placed_at`,
    [since, since],
  );
  return {
    orders: await markYoungerBills(
      db,
      orders.map(order => ({ ...order, items: parseJsonArray(order.items) })),
    ),
    calls: await db.all<ServiceCall>(
      `SELECT id, table_id, table_name, kind, placed_at, created_at
         FROM service_calls WHERE status = 'open' ORDER BY created_at`,
    ),
    enabled: Boolean(config.self_order_enabled),
    waiter_call_enabled: Boolean(config.waiter_call_enabled),
    home_order_enabled: Boolean(config.home_order_enabled),
    alert_seconds: config.self_order_alert_seconds,
    shift_open: (await openShifts(db)).length > 0,
  };
}

/** Marks what was sent before the bill that is open on its table now, by guests who may have left. */
export async function markYoungerBills(db: Driver, orders: SelfOrder[]): Promise<SelfOrder[]> {
  const atTables = orders.filter(({ table_id }) => table_id);
  if (atTables.length === 0) return orders;
  const bills = await allByIds<{ table_id: string; date: string }>(
    db,
    atTables.map(({ table_id }) => table_id),
    ids => `SELECT o.table_id, o.date FROM orders o WHERE o.table_id IN (${ids}) AND ${isOpenSql('o')}`,
  );
  const openedAt = new Map(bills.map(({ table_id, date }) => [table_id, Date.parse(date)]));
  return Promise.all(
    orders.map(async order => {
      const isYounger = openedAt.get(order.table_id)! > Date.parse(order.placed_at);
      const mayHaveLeft = isYounger && (order.status === 'expired' || (await haveLeftSince(db, order)));
      return mayHaveLeft ? { ...order, bill_is_younger: true } : order;
    }),
  );
}

const LONGEST_STAY_MS = 12 * HOUR_MS;

/** While the shop is without internet, an order waits in the cloud, and its guests may pay and go before it arrives. */
async function haveLeftSince(db: Driver, { table_name, placed_at }: SelfOrder): Promise<boolean> {
  const placed = Date.parse(placed_at);
  const left = await db.get(
    `SELECT e.seq FROM orders o JOIN ledger_events e ON e.kind = 'settle' AND e.event_id = o.id || ':settle'
      WHERE o.date BETWEEN ? AND ? AND o.table_name = ? AND e.created_at > ?`,
    [
      new Date(placed - LONGEST_STAY_MS).toISOString(),
      new Date(placed).toISOString(),
      table_name,
      sqliteTime(placed),
    ],
  );
  return left !== undefined;
}

export async function expireOldOrders(db: Driver, config: MenuConfigRow): Promise<void> {
  const pending = await db.all<Pick<SelfOrderRow, 'id' | 'placed_at' | 'received_at'>>(
    "SELECT id, placed_at, received_at FROM self_orders WHERE status = 'pending'",
  );
  // The phone's time may be anything; by the shop's own every order expires one day.
  const old = pending.filter(
    ({ placed_at, received_at }) => isTooOld(placed_at, config) || isTooOld(`${received_at}Z`, config),
  );
  for (const { id } of old) {
    await db.run("UPDATE self_orders SET status = 'expired' WHERE id = ? AND status = 'pending'", id);
  }
}

import { groupedBy } from '../../shared/groupedBy';
import type { SelfOrder } from '../../shared/guestOrders';
import { parseJsonArray } from '../../shared/json';
import type { OrderLine } from '../../shared/orders/lines';
import { HOUR_MS, sqliteTime } from '../clock';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import type { OrderRow } from '../db/rows';
import { GUESTS_BOOKING } from '../ids';
import { soldOutIn } from '../orders/catalog';
import { isOpenSql } from '../sales/standing';

type OpenBill = Pick<OrderRow, 'id' | 'table_name' | 'date' | 'items'> & { table_id: string };
type Bill = OpenBill & { moved_at: string | null };

/** Marks what a cashier has to know before they accept an order: much may have happened since it was sent. */
export async function withDoubts(db: Driver, orders: SelfOrder[]): Promise<SelfOrder[]> {
  if (orders.length === 0) return orders;
  const tables = [...new Set(orders.map(({ table_id }) => table_id).filter(Boolean))];
  const bills = await allByIds<Bill>(
    db,
    tables,
    ids => `SELECT o.id, o.table_id, o.table_name, o.date, o.items,
                   (SELECT MAX(m.created_at) FROM table_moves m
                     WHERE m.order_id = o.id AND m.to_table_id = o.table_id) AS moved_at
              FROM orders o WHERE o.table_id IN (${ids}) AND ${isOpenSql('o')} ORDER BY o.date`,
  );
  const billOn = new Map(bills.map(bill => [bill.table_id, bill]));
  const elsewhere = await billsElsewhere(
    db,
    tables.filter(id => !billOn.has(id)),
  );
  const soldOut = await soldOutIn(
    db,
    orders.map(({ items }) => items),
    true,
  );
  return Promise.all(
    orders.map(async (order, at) => {
      const bill = billOn.get(order.table_id);
      const joined = elsewhere.find(
        ({ from, until }) => from === order.table_id && (!until || order.placed_at < until),
      );
      return {
        ...order,
        ...(soldOut[at]!.length > 0 && { sold_out: soldOut[at] }),
        ...(bill && (await doubtsAbout(db, bill, order))),
        ...(joined && {
          joined_to: { id: joined.to.table_id, name: joined.to.table_name ?? '' },
          ...orderedSince(staffRounds(joined.to), order),
        }),
      };
    }),
  );
}

/** One bill that cannot be read must not hide what guests have sent. */
const linesOn = ({ items }: OpenBill) => parseJsonArray<OrderLine>(items).filter(Boolean);

type Round = { at: number; lines: OrderLine[] };

/** What the staff have put on the bill. A round that is all held for later has no time. */
function staffRounds(bill: OpenBill): Round[] {
  const { id, date } = bill;
  const rounds = groupedBy(linesOn(bill), line => line.round_id || id);
  return [...rounds]
    .filter(([round]) => !round.startsWith(GUESTS_BOOKING))
    .map(([round, lines]) => {
      const times = lines.flatMap(({ fired_at }) => (fired_at ? [Date.parse(fired_at)] : []));
      return { lines, at: times.length > 0 ? Math.min(...times) : Date.parse(round === id ? date : '') };
    });
}

/**
 * While the shop is without internet an order waits in the cloud, and its guests may tell the waiter, or go, and others
 * sit down. Or its card waits here, and they tell the waiter.
 */
async function doubtsAbout(
  db: Driver,
  bill: Bill,
  order: SelfOrder,
): Promise<Pick<SelfOrder, 'bill_is_younger' | 'ordered_since'>> {
  const arrived = Date.parse(order.arrived_at ?? '');
  const sent = sentAt(order);
  const opened = Date.parse(bill.date);
  const rounds = staffRounds(bill);
  const changes = [
    ...rounds.map(({ at }) => at),
    Date.parse(bill.moved_at ?? ''),
    bill.id.startsWith(GUESTS_BOOKING) ? Number.NaN : opened,
  ];
  const isYounger =
    changes.some(at => at > sent && at <= arrived) ||
    (opened > sent && (order.status === 'expired' || (await haveLeftSince(db, order.table_name, sent))));
  return { ...(isYounger && { bill_is_younger: true }), ...orderedSince(rounds, order) };
}

const sentAt = ({ placed_at, arrived_at = '' }: SelfOrder) => Date.parse(placed_at) || Date.parse(arrived_at);

/** Its guests have told the waiter, perhaps. */
function orderedSince(rounds: Round[], order: SelfOrder): Pick<SelfOrder, 'ordered_since'> {
  const dishes = new Set(order.items.map(({ id }) => String(id)));
  const again = rounds.filter(({ at }) => !(at <= sentAt(order))).flatMap(({ lines }) => lines);
  const names = again.filter(({ id }) => dishes.has(String(id))).map(({ name }) => name ?? '');
  return names.length > 0 ? { ordered_since: [...new Set(names)] } : {};
}

const LONGEST_STAY_MS = 12 * HOUR_MS;

/** A party has paid, or gone without its meal, since it was sent: the next one is not theirs, whenever it sits down. */
async function haveLeftSince(db: Driver, table: string, sent: number): Promise<boolean> {
  const left = await db.get(
    `SELECT o.id FROM orders o LEFT JOIN ledger_events e ON e.kind = 'settle' AND e.event_id = o.id || ':settle'
      WHERE o.date >= ? AND o.table_name = ? AND (e.created_at > ? OR o.cancelled_at > ?) LIMIT 1`,
    [new Date(sent - LONGEST_STAY_MS).toISOString(), table, sqliteTime(sent), new Date(sent).toISOString()],
  );
  return left !== undefined;
}

type Elsewhere = {
  from: string;
  to: OpenBill;
  /** When the bill moved: whoever has come since is new. */
  until?: string;
};

/** The open bills that have moved on from these tables, or were joined to another table's. */
async function billsElsewhere(db: Driver, tables: string[]): Promise<Elsewhere[]> {
  if (tables.length === 0) return [];
  const open = await db.all<OpenBill>(
    `SELECT o.id, o.table_id, o.table_name, o.date, o.items FROM orders o WHERE o.table_id IS NOT NULL AND ${isOpenSql('o')}`,
  );
  const billOf = new Map(open.map(bill => [bill.id, bill]));
  const moves = await allByIds<{ order_id: string; from: string; until: string }>(
    db,
    billOf.keys(),
    ids =>
      `SELECT order_id, from_table_id AS "from", created_at AS until FROM table_moves WHERE order_id IN (${ids})`,
  );
  // The dishes of a bill that was joined bear its id.
  const hostOf = new Map(
    open.flatMap(bill =>
      linesOn(bill).flatMap(({ round_id }) => (round_id ? [[round_id, bill.id] as const] : [])),
    ),
  );
  const joined = await allByIds<{ id: string; from: string }>(
    db,
    hostOf.keys(),
    ids =>
      `SELECT id, table_id AS "from" FROM orders WHERE id IN (${ids}) AND status = 'Cancelled' AND items = '[]'`,
  );
  return [
    ...moves.map(({ order_id, ...move }) => ({ ...move, to: billOf.get(order_id)! })),
    ...joined.map(({ id, from }) => ({ from, to: billOf.get(hostOf.get(id)!)! })),
  ].filter(({ from }) => tables.includes(from));
}

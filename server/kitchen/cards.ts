import { parseJsonArray } from '../../shared/json';
import type { DisplayLine } from '../../shared/kitchen';
import { isFired } from '../../shared/orders/courses';
import { sameKdsLine } from '../../shared/orders/kitchenLines';
import type { OrderLine } from '../../shared/orders/lines';
import { quantityLess, quantityOf } from '../../shared/orders/sentLines';
import { DAY_MS, HOUR_MS, MINUTE_MS, nowMs, sqliteTime } from '../clock';
import type { Driver, Transaction } from '../db';
import { updateRow } from '../db/row';
import type { DiningTableRow, KdsTicketRow } from '../db/rows';
import { isOpenBill } from '../seating/occupancy';
import { dishOf } from './dishes';

/** Cards on which the kitchen still works. */
export const IS_LIVE = "status IN ('new', 'preparing', 'ready')";

export const liveCards = (db: Driver, orderId: string) =>
  db.all<KdsTicketRow>(
    `SELECT * FROM kds_tickets WHERE ${IS_LIVE} AND order_id = ? ORDER BY created_at, id`,
    orderId,
  );

/** The kitchen reads the table's name on the cards of its open bills. */
export async function renameTableOnCards(db: Driver, { id, name }: DiningTableRow): Promise<void> {
  await db.run(
    `UPDATE kds_tickets SET table_name = ?
      WHERE ${IS_LIVE}
        AND order_id IN (SELECT o.id FROM orders o WHERE o.table_id = ? AND ${isOpenBill('o')})`,
    name,
    id,
  );
}

/** As much of a line as one card held. */
type TakenDish = { line: OrderLine; card: KdsTicketRow };

/** Takes lines off an order's live cards, never more than their quantities. An emptied card leaves the board. */
export async function takeOffCards(
  tx: Transaction,
  orderId: string,
  lines: OrderLine[],
): Promise<TakenDish[]> {
  const cards = (await liveCards(tx, orderId)).map(card => ({
    card,
    dishes: parseJsonArray<DisplayLine>(card.items).filter(Boolean),
  }));
  const plates = cards.flatMap(({ card, dishes }) => dishes.map(dish => ({ card, dish })));
  const taken: TakenDish[] = [];
  // A held course is on no card; a dish of the same name that is on one is somebody's starter.
  for (const line of lines.filter(isFired)) {
    const same = plates.filter(({ dish }) => dish.quantity > 0 && sameKdsLine(dish, line));
    let left = quantityOf(line);
    for (const { card, dish } of same.toSorted((a, b) => likeness(b.dish, line) - likeness(a.dish, line))) {
      if (left <= 0) break;
      const quantity = Math.min(left, dish.quantity);
      left = quantityLess(left, quantity);
      dish.quantity = quantityLess(dish.quantity, quantity);
      taken.push({ line: { ...line, quantity }, card });
    }
  }
  for (const { card, dishes } of cards) {
    if (!taken.some(dish => dish.card === card)) continue;
    const rest = dishes.filter(({ quantity }) => quantity > 0);
    const ended = rest.length === 0 && { status: 'served', served_at: sqliteTime() };
    await updateRow(tx, 'kds_tickets', card.id, { items: JSON.stringify(rest), ...ended });
  }
  return taken;
}

/** Of several plates of one dish, the one with the line's own note and round is meant, on whichever card it is. */
const likeness = (dish: DisplayLine, line: OrderLine): number =>
  2 * Number(dish.note === dishOf(line).note) + Number(dish.round_id === line.round_id);

const PRUNE_EVERY_MS = 10 * MINUTE_MS;
const kdsPruneAt = new Map<string, number>();

/** Forgets cards six hours after they ended, and those that nobody ended after a day. */
export async function pruneCards(db: Driver, business = 'local'): Promise<void> {
  const now = nowMs();
  // The distance counts either way: the clock may have been set back.
  if (Math.abs(now - (kdsPruneAt.get(business) ?? 0)) <= PRUNE_EVERY_MS) return;
  kdsPruneAt.set(business, now);
  const ended = sqliteTime(now - 6 * HOUR_MS);
  await db.run(
    `DELETE FROM kds_tickets
      WHERE (status = 'served' AND served_at < ?) OR (status = 'cancelled' AND cancelled_at < ?)
         OR (${IS_LIVE} AND created_at < ?)`,
    ended,
    ended,
    sqliteTime(now - DAY_MS),
  );
}

import { groupedBy } from '../../shared/groupedBy';
import { kdsStationsOf, type PrintLine } from '../../shared/kitchen';
import { KITCHEN_CANCEL_WINDOW_MS } from '../../shared/orders/kitchenLines';
import type { OrderLine } from '../../shared/orders/lines';
import { nowMs, sqliteTime } from '../clock';
import { DB_BACKEND, type Driver, inTransaction } from '../db';
import { inLightTransaction } from '../db/contract';
import { insertRow } from '../db/row';
import { IS_LIVE, liveCards, pruneCards, takeOffCards } from './cards';
import { dishOf, withCategories } from './dishes';
import { idSuffix, type KitchenWork, raiseCards } from './raise';
import { kitchenLayout, stationKey } from './stations';

/*
 * What the kitchen is told once a sale, a round or a cancel is committed. Call these outside a transaction.
 * None of them fails its caller: the money stands, whatever the kitchen hears.
 */

async function withoutFailing(failure: string, work: () => Promise<unknown>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.error(`${failure} (non-blocking):`, (error as Error).message);
  }
}

/** Paper for a device that has no printer; the counter fetches and prints it. */
export function enqueueKitchenPrintJob(
  db: Driver,
  { orderId, items, createdBy, tableName, kind = 'ticket' }: KitchenWork & { kind?: 'ticket' | 'cancel' },
): Promise<void> {
  return withoutFailing('[kitchen-jobs] enqueue failed', async () => {
    const lines = (await withCategories(db, items)).map(({ line, category }): PrintLine => {
      const { name, quantity, ...details } = dishOf(line);
      return { name, quantity, category, ...details };
    });
    await insertRow(db, 'kitchen_print_jobs', {
      id: `${orderId}_${idSuffix()}`,
      order_id: orderId,
      created_by: createdBy.slice(0, 40),
      table_name: tableName.slice(0, 40),
      items: JSON.stringify(lines),
      created_at: sqliteTime(),
      kind,
    });
  });
}

function enqueueKdsTickets(db: Driver, work: KitchenWork & { status?: 'new' | 'cancelled' }): Promise<void> {
  return withoutFailing('[kds] enqueue failed', async () => {
    if (work.items.length === 0 || (await kitchenLayout(db)).departments.size === 0) return;
    // A second wait for the disk would double the time of a sale.
    await inLightTransaction(db, async () => {
      await raiseCards(db, work, { status: work.status ?? 'new' });
      // A kitchen with printers and no screens never reads its board, where cards are pruned otherwise.
      if (DB_BACKEND === 'sqlite') await pruneCards(db);
    });
  });
}

/** Cards for the lines, and paper too when `paperFor` names whom the counter prints it for. */
export async function sendToKitchen(db: Driver, work: KitchenWork, paperFor: string | null): Promise<void> {
  if (work.items.length === 0) return;
  await enqueueKdsTickets(db, work);
  if (paperFor !== null) await enqueueKitchenPrintJob(db, { ...work, createdBy: paperFor });
}

type CancelNotice = Omit<KitchenWork, 'createdBy'> & {
  by: string;
  /** `lines`: these were taken off an open bill, in these quantities. */
  scope: 'order' | 'lines';
  orderDate: string;
};

export function notifyKitchenCancel(
  db: Driver,
  { by, scope, orderDate, ...order }: CancelNotice,
): Promise<void> {
  const work = { ...order, createdBy: by };
  return withoutFailing('[kds] cancel notice failed', () =>
    inTransaction(db, () => (scope === 'order' ? cancelOrder(db, work, orderDate) : cancelLines(db, work))),
  );
}

async function cancelOrder(db: Driver, work: KitchenWork, orderDate: string): Promise<void> {
  const live = await liveCards(db, work.orderId);
  await db.run(
    `UPDATE kds_tickets SET status = 'cancelled', cancelled_at = ?, bumped_by = ? WHERE ${IS_LIVE} AND order_id = ?`,
    sqliteTime(),
    work.createdBy.slice(0, 40),
    work.orderId,
  );
  // Voiding an old sale from the history does not wake the kitchen.
  if (nowMs() - Date.parse(orderDate) > KITCHEN_CANCEL_WINDOW_MS) return;
  await raiseCards(db, work, { status: 'cancelled' }, live.flatMap(kdsStationsOf).map(stationKey));
}

async function cancelLines(db: Driver, work: KitchenWork): Promise<void> {
  await takeOffCards(db, work.orderId, work.items);
  await raiseCards(db, work, { status: 'cancelled' });
}

/** Plates that the kitchen still has go to the other bill's table, as far as they have come. */
export function moveKdsLines(
  db: Driver,
  fromOrderId: string,
  orderId: string,
  lines: OrderLine[],
  tableName: string,
  createdBy: string,
): Promise<void> {
  return withoutFailing('[kds] line-move notice failed', () =>
    inTransaction(db, async () => {
      const taken = await takeOffCards(db, fromOrderId, lines);
      for (const [status, dishes] of groupedBy(taken, ({ card }) => card.status)) {
        const work = { orderId, items: dishes.map(({ line }) => line), createdBy, tableName };
        await raiseCards(db, work, status === 'new' ? { status } : dishes[0]!.card);
      }
    }),
  );
}

/** A bill has moved or was merged: its live cards say where the food goes now, and whose cancel reaches them. */
export function redirectCards(
  db: Driver,
  fromOrderId: string,
  orderId: string,
  tableName: string,
): Promise<void> {
  return withoutFailing('[kds] table notice failed', () =>
    db.run(
      `UPDATE kds_tickets SET order_id = ?, table_name = ? WHERE ${IS_LIVE} AND order_id = ?`,
      orderId,
      tableName,
      fromOrderId,
    ),
  );
}

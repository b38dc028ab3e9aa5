import { randomInt } from 'node:crypto';
import { groupedBy } from '../../shared/groupedBy';
import type { DisplayLine } from '../../shared/kitchen';
import type { OrderLine } from '../../shared/orders/lines';
import { nowMs, sqliteTime } from '../clock';
import { insertMany } from '../db/bulk';
import type { Transaction } from '../db/contract';
import type { KdsTicketRow } from '../db/rows';
import { dishOf, type SortedLine, sortedDishes } from './dishes';
import { kitchenLayout, stationKey, stationsPerCard } from './stations';

/** `station`: where it stands on a card already. */
type KitchenItem = OrderLine & { station?: string };

/** Lines that the kitchen is to hear of. */
export type KitchenWork = {
  orderId: string;
  items: KitchenItem[];
  createdBy: string;
  /** Where the food goes. */
  tableName: string;
};

/** How far a card has come, and since when. */
type CardState = Pick<KdsTicketRow, 'status'> &
  Partial<Pick<KdsTicketRow, 'created_at' | 'preparing_at' | 'ready_at'>>;

/** The end of the id of a card or a print job. */
export const idSuffix = (): string => `${nowMs()}${randomInt(10_000)}`;

/** Writes a card for each screen that has work in the lines. `told`: departments that are left out. */
export async function raiseCards(
  tx: Transaction,
  { orderId, items, createdBy, tableName }: KitchenWork,
  { status, created_at, preparing_at, ready_at }: CardState,
  told: string[] = [],
): Promise<void> {
  const { departments, screens } = await kitchenLayout(tx);
  const isCooked = (category: string) => departments.has(stationKey(category));
  // What is being cooked stays there, also when its department was deleted, unless its like goes elsewhere today and no
  // screen shows that station any more.
  const isAt = (station: string | undefined, category: string) =>
    station && (!isCooked(category) || screens.some(stations => stations.includes(station)));
  const cooked = (await sortedDishes(tx, items)).flatMap(({ line, category }) => {
    const { station }: KitchenItem = line;
    if (isAt(station, category)) return { line, category: station! };
    return isCooked(category) && !told.includes(stationKey(category)) ? { line, category } : [];
  });
  const byStation = groupedBy(cooked, ({ category }) => category);
  const now = sqliteTime();
  await insertMany(
    tx,
    `INSERT INTO kds_tickets (id, order_id, station, stations, table_name, created_by, items, status,
                              created_at, preparing_at, ready_at, cancelled_at)`,
    stationsPerCard([...byStation.keys()], screens).map((stations, at) => [
      `${orderId}_${at}_${idSuffix()}`,
      orderId,
      stations.join(' · ').slice(0, 60),
      JSON.stringify(stations),
      tableName.slice(0, 40),
      createdBy.slice(0, 40),
      JSON.stringify(stations.flatMap(station => byStation.get(station)!.map(displayLine))),
      status,
      created_at ?? now,
      preparing_at,
      ready_at,
      status === 'cancelled' ? now : null,
    ]),
  );
}

function displayLine({ line, category }: SortedLine): DisplayLine {
  const { round_id } = line;
  return Object.assign(dishOf(line), { station: category }, round_id ? { round_id } : {});
}

import { sortsDishes } from '../../shared/categories';
import { parseStations } from '../../shared/kitchen';
import { renameKdsStations } from '../access/deviceSessions';
import type { Driver, Transaction } from '../db/contract';
import { readOnce } from '../db/kept';
import type { CategoryRow, KdsScreenRow } from '../db/rows';

/** The categories that have a printer, by name: they are the kitchen's departments. */
export async function stationNames(db: Driver): Promise<string[]> {
  const categories = await db.all<{ name: string }>(
    "SELECT DISTINCT name FROM categories WHERE printer_name <> '' ORDER BY name",
  );
  return categories.map(({ name }) => name);
}

/** A line's category finds its department whatever its letter case and blanks. */
export const stationKey = (name: string): string => name.trim().toLowerCase();

/** A category has another name: the screens that watch it and the cards that wait for it follow. */
export async function renameStation(tx: Transaction, former: string, name: string): Promise<void> {
  const isIt = (station: string) => stationKey(station) === stationKey(former);
  const renamed = (station: string) => (isIt(station) ? name : station);
  for (const table of ['kds_screens', 'kds_tickets']) {
    for (const row of await tx.all<{ id: string; stations: string }>(`SELECT id, stations FROM ${table}`)) {
      const stations = parseStations(row.stations);
      if (!stations.some(isIt)) continue;
      await tx.run(
        `UPDATE ${table} SET stations = ? WHERE id = ?`,
        JSON.stringify(stations.map(renamed)),
        row.id,
      );
    }
  }
  renameKdsStations(renamed);
}

type KitchenLayout = {
  /** Those by which the kitchen goes, by `stationKey`. */
  categories: Set<string>;
  /** By `stationKey`. */
  departments: Set<string>;
  /** The stations that each screen in use watches. */
  screens: string[][];
};

export function kitchenLayout(db: Driver): Promise<KitchenLayout> {
  return readOnce(db, 'kitchen', async () => {
    const categories = await db.all<Pick<CategoryRow, 'name' | 'printer_name'>>(
      'SELECT name, printer_name FROM categories',
    );
    const keysOf = (rows: typeof categories) => new Set(rows.map(({ name }) => stationKey(name)));
    return {
      categories: keysOf(categories.filter(sortsDishes)),
      departments: keysOf(categories.filter(({ printer_name }) => printer_name)),
      screens: await watchedStations(db),
    };
  });
}

async function watchedStations(db: Driver): Promise<string[][]> {
  const screens = await db.all<Pick<KdsScreenRow, 'stations'>>(
    'SELECT stations FROM kds_screens WHERE active = 1',
  );
  return screens.map(({ stations }) => parseStations(stations));
}

/** The stations of each card. Those that one screen watches share a card, also by way of a third station. */
export function stationsPerCard(stations: string[], screens: string[][]): string[][] {
  const cardOf = new Map(stations.map((station, card) => [station, card]));
  for (const watched of screens) {
    const joined = watched.flatMap(station => cardOf.get(station) ?? []);
    for (const [station, card] of cardOf) if (joined.includes(card)) cardOf.set(station, joined[0]!);
  }
  return [...new Set(cardOf.values())].map(card => stations.filter(station => cardOf.get(station) === card));
}

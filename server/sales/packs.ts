import type { Driver, PackStore } from '../db/contract';
import { pack, unpack } from './packer';
import { readSales } from './read';
import type { Sale } from './sale';
import { type StampedDay, stampedDays } from './stamps';
import { getOldOrdersTaxRate } from './tax';

/** Sorts behind every character of a date. */
export const AFTER_ANY_DATE = '\uffff';

/**
 * A day's sales are the same for as long as its stamp is. Where one of them has stored no tax rate, today's counts
 * too.
 */
const validities = ({ stamp }: StampedDay, taxRate: number) => [stamp, `${stamp} ${taxRate}`] as const;

const isPacked = (packs: PackStore, day: StampedDay, taxRate: number) =>
  validities(day, taxRate).some(validFor => packs.holds(day.day, validFor));

/** The sales of a day from its pack, which is made first where it is missing or out of date. */
export async function packedSales(db: Driver, packs: PackStore, day: StampedDay, taxRate: number) {
  for (const validFor of validities(day, taxRate)) {
    const kept = packs.read(day.day, validFor);
    if (kept) return unpack<Sale>(kept);
  }
  return unpack<Sale>((await packDay(db, packs, day, taxRate)).pack);
}

async function packDay(db: Driver, packs: PackStore, stamped: StampedDay, taxRate: number) {
  const { day } = stamped;
  // The range is for the index. A date that is cut short begins other days' dates too.
  const where = 'o.date >= ? AND o.date < ? AND substr(o.date, 1, 10) = ?';
  const sales = await readSales(db, { where, params: [day, day + AFTER_ANY_DATE, day] }, () => taxRate);
  const [atAnyRate, atThisRate] = validities(stamped, taxRate);
  const validFor = sales.some(sale => sale.tax_rate === null) ? atThisRate : atAnyRate;
  const made = pack(sales);
  return { pack: made, isKept: packs.write(day, validFor, made) };
}

/** The days without a valid pack, oldest first. */
export async function unpackedDays(db: Driver, packs: PackStore): Promise<string[]> {
  const taxRate = await getOldOrdersTaxRate(db);
  const days = await stampedDays(db, '', AFTER_ANY_DATE);
  return days.filter(day => !isPacked(packs, day, taxRate)).map(({ day }) => day);
}

/** Packs a day before anyone asks for it. False when the pack cannot be kept. */
export async function packAhead(db: Driver, packs: PackStore, ymd: string): Promise<boolean> {
  const taxRate = await getOldOrdersTaxRate(db);
  const [day] = await stampedDays(db, ymd, ymd);
  return !day || isPacked(packs, day, taxRate) || (await packDay(db, packs, day, taxRate)).isKept;
}

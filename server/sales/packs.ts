import type { Driver, PackStore } from '../db/contract';
import { pack, unpack } from './packer';
import { readSales } from './read';
import type { Sale } from './sale';
import { type StampedDay, stampedDays } from './stamps';
import { getTaxRate } from './tax';

/** Sorts behind every character of a date. */
export const AFTER_ANY_DATE = '\uffff';

/** A day's sales are the same for as long as its stamp and the tax rate are. */
const validFor = ({ stamp }: StampedDay, taxRate: number) => `${stamp} ${taxRate}`;

/** The sales of a day from its pack, which is made first where it is missing or out of date. */
export async function packedSales(db: Driver, packs: PackStore, day: StampedDay, taxRate: number) {
  const kept = packs.read(day.day, validFor(day, taxRate));
  if (kept) return unpack<Sale>(kept);
  const made = await packOf(db, day.day, taxRate);
  packs.write(day.day, validFor(day, taxRate), made);
  return unpack<Sale>(made);
}

async function packOf(db: Driver, day: string, taxRate: number): Promise<Uint8Array> {
  // The range is for the index. A date that is cut short begins other days' dates too.
  const where = 'o.date >= ? AND o.date < ? AND substr(o.date, 1, 10) = ?';
  return pack(await readSales(db, { where, params: [day, day + AFTER_ANY_DATE, day] }, () => taxRate));
}

/** The days without a valid pack, oldest first. */
export async function unpackedDays(db: Driver, packs: PackStore): Promise<string[]> {
  const taxRate = await getTaxRate(db);
  const days = await stampedDays(db, '', AFTER_ANY_DATE);
  return days.filter(day => !packs.holds(day.day, validFor(day, taxRate))).map(({ day }) => day);
}

/** Packs a day before anyone asks for it. False when the pack cannot be kept. */
export async function packAhead(db: Driver, packs: PackStore, ymd: string): Promise<boolean> {
  const taxRate = await getTaxRate(db);
  const [day] = await stampedDays(db, ymd, ymd);
  if (!day || packs.holds(ymd, validFor(day, taxRate))) return true;
  return packs.write(ymd, validFor(day, taxRate), await packOf(db, ymd, taxRate));
}

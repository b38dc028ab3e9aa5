import { HOUR_MS, nowIso } from '../clock';
import type { Driver, Transaction } from '../db';
import { insertRow } from '../db/row';
import type { BusinessDayRow } from '../db/rows';
import { readWords } from '../http/body';
import { genId } from '../ids';
import { emitEvent } from '../sync/ledger';
import type { DrawerScope, StoredShift } from './scope';

/* A business day is one trading day of the whole shop. It follows the drawers, not the calendar. */

export type Person = { id: string; name: string };

/** Hours without an open drawer after which the day is over. Anything but a number of at least 0: never. */
const DAY_GAP_HOURS = Number(process.env.TAVLIN_DAY_GAP_HOURS ?? 6);
export const SYSTEM: Person = { id: 'system', name: 'إغلاق تلقائي' };

/** Who acts, as a request names them. */
export function personOf(id: unknown, name: unknown): Person {
  return {
    id: typeof id === 'string' ? id.slice(0, 64) : '',
    name: readWords(name, 40),
  };
}

/** All open shifts of the shop, the latest first. */
export const openShifts = (db: Driver): Promise<StoredShift[]> =>
  db.all<StoredShift>("SELECT * FROM shifts WHERE status = 'open' ORDER BY opened_at DESC");

/**
 * The drawer's open shift, or none. It never opens one. Cash that the owner books in the web names no device and must
 * not go into a till's drawer, whose cashier has never seen it.
 */
export async function getOpenShift(db: Driver, deviceId = ''): Promise<StoredShift | undefined> {
  return (await openShifts(db)).find(shift => (shift.device_id ?? '') === deviceId);
}

/**
 * A drawer that no till has and nobody has counted: cash that the owner booked in the web has opened it. It keeps no
 * day open and closes with the last till's.
 */
export const closesWithTills = (shift: StoredShift): boolean =>
  // The shop's own file has no such column, and there one drawer is everybody's.
  shift.device_id === null && shift.awaits_count === 1;

/** The same for whoever opens or closes a shift or a day: two requests at once would both do it. */
export async function lockedOpenShift(tx: Transaction, deviceId: string): Promise<StoredShift | undefined> {
  await tx.seqLock('shifts');
  return getOpenShift(tx, deviceId);
}

export function getOpenDay(db: Driver): Promise<BusinessDayRow | undefined> {
  return db.get<BusinessDayRow>(
    "SELECT * FROM business_days WHERE status = 'open' ORDER BY opened_at DESC LIMIT 1",
  );
}

/** Whether the day was left open overnight. An open drawer anywhere in the shop keeps it alive. */
export async function isStaleDay(db: Driver, day: BusinessDayRow, at: string): Promise<boolean> {
  if (!(DAY_GAP_HOURS >= 0)) return false;
  if ((await openShifts(db)).length > 0) return false;
  const last = await db.get<{ closed_at: string | null }>(
    "SELECT MAX(closed_at) AS closed_at FROM shifts WHERE business_day_id = ? AND status = 'closed'",
    day.id,
  );
  const quietFor = Date.parse(at) - Date.parse(last?.closed_at ?? day.opened_at);
  return quietFor > DAY_GAP_HOURS * HOUR_MS;
}

/** Ends a day that nobody ended. Open tables don't hold it: settling one is often what finds it stale. */
async function autoCloseDay(tx: Transaction, day: BusinessDayRow, at: string): Promise<void> {
  await closeDay(tx, day, { at, by: SYSTEM, auto: true });
}

type DayEnd = { at: string; by: Person; carryOver?: number | null; auto?: true };

/** Ends a business day and tells the cloud. */
export async function closeDay(
  tx: Transaction,
  day: BusinessDayRow,
  { at, by, carryOver = null, auto }: DayEnd,
): Promise<BusinessDayRow> {
  await tx.run(
    `UPDATE business_days
        SET status = 'closed', closed_at = ?, closed_by_id = ?, closed_by_name = ?, carry_over_float = ?
      WHERE id = ? AND status = 'open'`,
    at,
    by.id,
    by.name,
    carryOver,
    day.id,
  );
  await emitEvent(tx, {
    kind: 'day_close',
    event_id: `day_close:${day.id}`,
    payload: { closed_by_id: by.id, closed_by_name: by.name, carry_over_float: carryOver, auto },
  });
  return (await dayById(tx, day.id))!;
}

export function dayById(db: Driver, id: string): Promise<BusinessDayRow | undefined> {
  return db.get<BusinessDayRow>('SELECT * FROM business_days WHERE id = ?', id);
}

/** The day that a shift opening now joins, and whether it was open before. */
export async function openOrRollBusinessDay(
  tx: Transaction,
  opener: Person,
  at: string,
  replay: boolean,
): Promise<{ day: BusinessDayRow; dayWasOpen: boolean }> {
  const open = await getOpenDay(tx);
  // A till that repeats its past also repeats how its days ended.
  const stale = open && !replay && (await isStaleDay(tx, open, at));
  if (open && !stale) return { day: open, dayWasOpen: true };
  if (open) await autoCloseDay(tx, open, at);

  const id = genId();
  await tx.run(
    `INSERT INTO business_days (id, day_number, opened_at, opened_by_id, opened_by_name, status)
     SELECT ?, COALESCE(MAX(day_number), 0) + 1, ?, ?, ?, 'open' FROM business_days`,
    id,
    at,
    opener.id,
    opener.name,
  );
  return { day: (await dayById(tx, id))!, dayWasOpen: false };
}

/**
 * The cash that the previous close left in the drawer for the shift that opens next; null when nobody left a
 * figure. `day` is the open day that the shift joins, none when it starts a new one. The shop's own drawer goes by
 * the numbers, which stay in order when its clock is set back; a device's shifts may arrive late.
 */
export async function computeExpectedOpening(
  db: Driver,
  day: BusinessDayRow | undefined,
  deviceId = '',
): Promise<number | null> {
  if (!day) {
    if (deviceId) return null;
    const last = await db.get<BusinessDayRow>(
      "SELECT * FROM business_days WHERE status = 'closed' ORDER BY day_number DESC LIMIT 1",
    );
    if (!last?.carry_over_float) return last?.carry_over_float ?? null;
    // Where tills have drawers of their own, it lies in one of those.
    return (await countedShifts(db, last)).some(shift => shift.device_id) ? null : last.carry_over_float;
  }
  const own = (await countedShifts(db, day)).filter(shift => (shift.device_id ?? '') === deviceId);
  if (deviceId) own.sort((a, b) => ((a.closed_at ?? '') < (b.closed_at ?? '') ? -1 : 1));
  return own.at(-1)?.counted_cash ?? null;
}

const countedShifts = (db: Driver, day: BusinessDayRow) =>
  db.all<StoredShift>(
    `SELECT * FROM shifts
      WHERE business_day_id = ? AND status = 'closed' AND counted_cash IS NOT NULL ORDER BY shift_number`,
    day.id,
  );

/** The shift that the caller's money belongs to, if there is one; a closed one for what a till sends late. */
export async function shiftForMoney(
  db: Driver,
  { deviceId, at, shiftId }: Pick<DrawerScope, 'deviceId' | 'at' | 'shiftId'>,
): Promise<StoredShift | undefined> {
  // By its time the order may belong to none: a till's clock is set back, and an old time is not believed.
  const before = shiftId && (await shiftById(db, shiftId));
  if (before) return before;
  const open = await getOpenShift(db, deviceId);
  if (!at || !deviceId || (open && open.opened_at <= at)) return open;
  return (await shiftCoveringInstant(db, deviceId, at)) ?? open;
}

type Cashier = { cashier_id?: unknown; cashier_name?: unknown };

/**
 * The shift into which the caller books its money. The register never refuses money: when no shift is open,
 * one opens. Call it first in the transaction, so that the cloud hears of the shift before its money, and
 * `refreshClosedShiftCash` after the writes: money that arrives late belongs to a shift that may be closed.
 */
export async function ensureOpenShift(
  tx: Transaction,
  {
    cashier_id,
    cashier_name,
    deviceId = '',
    replay = false,
    at = '',
    shiftId,
  }: Cashier & Partial<DrawerScope>,
): Promise<StoredShift> {
  const drawer = { deviceId, at, shiftId };
  let shift = await shiftForMoney(tx, drawer);
  if (shift) return shift;
  await tx.seqLock('shifts');
  shift = await shiftForMoney(tx, drawer);
  if (shift) return shift;

  const cashier = personOf(cashier_id, cashier_name);
  const openedAt = at || nowIso();
  const { day, dayWasOpen } = await openOrRollBusinessDay(tx, cashier, openedAt, replay);
  // Not 0 in the middle of a day: such a shift would close on a surplus the size of the float.
  const float = (await computeExpectedOpening(tx, dayWasOpen ? day : undefined, deviceId)) ?? 0;
  const opening = { day, cashier, at: openedAt, openingFloat: float, expectedOpening: float, deviceId };
  return openShift(tx, { ...opening, awaitsCount: true });
}

type Opening = {
  day: BusinessDayRow;
  cashier: Person;
  at: string;
  openingFloat: number;
  expectedOpening: number;
  deviceId: string;
  /** Opened by the money that came: nobody has counted the drawer yet. */
  awaitsCount?: boolean;
};

/** Opens a shift on a day and tells the cloud; whether one may open is the caller's to know. */
export async function openShift(tx: Transaction, opening: Opening): Promise<StoredShift> {
  const { day, cashier, at, openingFloat, expectedOpening, deviceId, awaitsCount } = opening;
  const id = genId();
  const last = await tx.get<{ number: number | null }>(
    'SELECT MAX(shift_number) AS number FROM shifts WHERE business_day_id = ?',
    day.id,
  );
  await insertRow(tx, 'shifts', {
    id,
    shift_number: (last?.number ?? 0) + 1,
    business_day_id: day.id,
    cashier_id: cashier.id,
    cashier_name: cashier.name,
    opened_at: at,
    opening_float: openingFloat,
    expected_opening: expectedOpening,
    status: 'open',
    awaits_count: awaitsCount ? 1 : null,
    ...(deviceId && { device_id: deviceId }),
  });
  await emitEvent(tx, {
    kind: 'shift_open',
    event_id: `shift_open:${id}`,
    payload: {
      cashier_id: cashier.id,
      cashier_name: cashier.name,
      opening_float: openingFloat,
      awaits_count: awaitsCount || undefined,
    },
  });
  return (await shiftById(tx, id))!;
}

export function shiftById(db: Driver, id: string): Promise<StoredShift | undefined> {
  return db.get<StoredShift>('SELECT * FROM shifts WHERE id = ?', id);
}

/** The device's shift that was running at an instant, also when it is closed by now. */
async function shiftCoveringInstant(
  db: Driver,
  deviceId: string,
  at: string,
): Promise<StoredShift | undefined> {
  const shift = await db.get<StoredShift>(
    'SELECT * FROM shifts WHERE device_id = ? AND opened_at <= ? ORDER BY opened_at DESC LIMIT 1',
    deviceId,
    at,
  );
  const covers = shift && (shift.status === 'open' || (shift.closed_at ?? '') >= at);
  return covers ? shift : undefined;
}

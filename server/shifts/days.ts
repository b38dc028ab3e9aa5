import { nowIso } from '../clock';
import type { Driver, Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import type { BusinessDayRow } from '../db/rows';
import { genId } from '../ids';
import { emitEvent } from '../sync/ledger';
import { closeDrawer } from './closeDrawer';
import { closesWithTills, endsBefore, getOpenDay, getOpenShift, isLeftOver, openShiftsOf } from './openNow';
import { dayAt, givenUpShift, isStillThatDay, lastDayOf } from './pastDays';
import { type Person, personOf, SYSTEM } from './people';
import type { DrawerScope, StoredShift } from './scope';

/* A business day is one trading day of the whole shop. It follows the drawers, not the calendar. */

/** The same for whoever opens or closes a shift or a day: two requests at once would both do it. */
export async function lockedOpenShift(tx: Transaction, deviceId: string): Promise<StoredShift | undefined> {
  await tx.seqLock('shifts');
  return getOpenShift(tx, deviceId);
}

/** Of a day that is over, nobody will count the drawers that only money has opened. */
export async function closeLeftDrawers(tx: Transaction, { id }: BusinessDayRow, at: string): Promise<void> {
  for (const shift of await openShiftsOf(tx, id)) await closeDrawer(tx, shift, { by: SYSTEM, at });
}

/** Ends a day that nobody ended. Open tables don't hold it: settling one is often what finds it stale. */
async function autoCloseDay(tx: Transaction, day: BusinessDayRow, at: string): Promise<void> {
  await closeLeftDrawers(tx, day, at);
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
  { deviceId, replay }: Pick<DrawerScope, 'deviceId' | 'replay'>,
): Promise<{ day: BusinessDayRow; dayWasOpen: boolean }> {
  const { day: open, isOver } = replay ? await dayAt(tx, at) : { day: await getOpenDay(tx) };
  // A till that repeats its past also repeats how its own days ended.
  const isOwn = replay && open && (await lastDayOf(tx, deviceId))?.id === open.id;
  const stale = open?.status === 'open' && !isOwn && (await endsBefore(tx, open, at, { deviceId, replay }));
  if (open && !stale) return { day: open, dayWasOpen: true };
  if (open) await autoCloseDay(tx, open, at);

  const id = genId();
  await tx.run(
    `INSERT INTO business_days (id, day_number, opened_at, opened_by_id, opened_by_name, status, closed_at)
     SELECT ?, COALESCE(MAX(day_number), 0) + 1, ?, ?, ?, ?, ? FROM business_days`,
    id,
    at,
    opener.id,
    opener.name,
    isOver ? 'closed' : 'open',
    isOver ? at : null,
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
  const own = (await countedShifts(db, day)).filter(
    shift => !closesWithTills(shift) && (shift.device_id ?? '') === deviceId,
  );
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
  { deviceId, replay, at, shiftId }: DrawerScope,
): Promise<StoredShift | undefined> {
  // By its time the order may belong to none: a till's clock is set back, and an old time is not believed.
  const before = shiftId && (await shiftById(db, shiftId));
  if (before) return before;
  const open = await getOpenShift(db, deviceId);
  if (open && !replay && (await isLeftOver(db, open, nowIso()))) return undefined;
  if (!at || !deviceId || (open && open.opened_at <= at)) return open;
  const covering = (await shiftCoveringInstant(db, deviceId, at)) ?? open;
  if (covering) return covering;
  const givenUp = await givenUpShift(db, deviceId);
  return givenUp && (await isStillThatDay(db, givenUp.business_day_id, at)) ? givenUp : undefined;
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
  const drawer = { deviceId, replay, at, shiftId };
  let shift = await shiftForMoney(tx, drawer);
  if (shift) return shift;
  await tx.seqLock('shifts');
  shift = await shiftForMoney(tx, drawer);
  if (shift) return shift;

  const cashier = personOf(cashier_id, cashier_name);
  const openedAt = at || nowIso();
  const { day, dayWasOpen } = await openOrRollBusinessDay(tx, cashier, openedAt, { deviceId, replay });
  // Not 0 in the middle of a day: such a shift would close on a surplus the size of the float.
  const left = await computeExpectedOpening(tx, dayWasOpen ? day : undefined, deviceId);
  const givenUp = replay && deviceId ? await givenUpShift(tx, deviceId) : undefined;
  const float = left ?? givenUp?.counted_cash ?? 0;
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

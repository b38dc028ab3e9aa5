import type { Driver } from '../db/contract';
import type { BusinessDayRow } from '../db/rows';
import type { StoredShift } from './scope';

export function shiftById(db: Driver, id: string): Promise<StoredShift | undefined> {
  return db.get<StoredShift>('SELECT * FROM shifts WHERE id = ?', id);
}

export function dayById(db: Driver, id: string): Promise<BusinessDayRow | undefined> {
  return db.get<BusinessDayRow>('SELECT * FROM business_days WHERE id = ?', id);
}

/** All open shifts of the shop, the latest first. */
export const openShifts = (db: Driver): Promise<StoredShift[]> =>
  db.all<StoredShift>("SELECT * FROM shifts WHERE status = 'open' ORDER BY opened_at DESC");

/** Those of one business day. A till that is out of reach may still have one of a day that is over. */
export const openShiftsOf = async (db: Driver, dayId: string | null): Promise<StoredShift[]> =>
  (await openShifts(db)).filter(shift => shift.business_day_id === dayId);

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

export function getOpenDay(db: Driver): Promise<BusinessDayRow | undefined> {
  return db.get<BusinessDayRow>(
    "SELECT * FROM business_days WHERE status = 'open' ORDER BY opened_at DESC LIMIT 1",
  );
}

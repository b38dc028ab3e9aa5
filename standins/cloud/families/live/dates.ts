import { DAY_MS, MINUTE_MS } from '../../../../server/clock';
import type { BusinessDayRow, ShiftRow } from '../../../../server/db/rows';
import { readSales } from '../../../../server/sales/read';
import type { ReportWindow } from '../../../../server/sales/window';
import { db } from '../../database/handle';

export type BranchDay = BusinessDayRow & { branch_id: string };
export type BranchShift = ShiftRow & { branch_id: string; device_id: string | null };

/** The date, YYYY-MM-DD, from midnight to midnight. */
export function windowOfDate(date: string, tz: number): ReportWindow {
  const midnight = Date.parse(date) + tz * MINUTE_MS;
  return { fromISO: new Date(midnight).toISOString(), toISO: new Date(midnight + DAY_MS).toISOString() };
}

type Booked = { shift_id: string | null; at: number };

/**
 * What is of a date. Whatever a drawer took belongs to the date on which its business day began, so a café's evening
 * stays whole, as on its slips. The calendar decides where there is no drawer, and in a shop that goes on for more than
 * a day and a night without ending its day.
 */
export async function bookingsOf({ fromISO, toISO }: ReportWindow) {
  const running = await db.all<BranchShift & { day_opened_at: string }>(
    `SELECT s.*, d.opened_at AS day_opened_at
       FROM shifts s JOIN business_days d ON d.id = s.business_day_id
      WHERE d.status = 'open' OR d.closed_at >= ?`,
    fromISO,
  );
  const began = new Map(running.map(({ id, day_opened_at }) => [id, Date.parse(day_opened_at)]));
  const [from, to] = [Date.parse(fromISO), Date.parse(toISO)];

  function has({ shift_id, at }: Booked): boolean {
    const day = began.get(shift_id ?? '') ?? Number.NaN;
    const counts = at < day + DAY_MS ? day : at;
    return from <= counts && counts < to;
  }

  return {
    has,
    /** Those of the business days that began then. */
    shifts: running.filter(({ day_opened_at }) => fromISO <= day_opened_at && day_opened_at < toISO),
    /** As the sales reports count them. A bill may be older than the shift in which it was paid. */
    async sales() {
      const sales = await readSales(db, {
        where: `(o.date >= ? AND o.date < ?)
                OR o.shift_id IN (SELECT s.id FROM shifts s JOIN business_days d ON d.id = s.business_day_id
                                   WHERE d.opened_at >= ? AND d.opened_at < ?)`,
        params: [fromISO, toISO, fromISO, toISO],
      });
      return sales.filter(sale => sale.counted && has(sale));
    },
  };
}

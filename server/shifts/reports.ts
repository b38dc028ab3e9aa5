import { groupedBy } from '../../shared/groupedBy';
import type { CashFigures, DayFigures, SalesFigures, ShiftFigures } from '../../shared/shiftReports';
import { placeholders } from '../db/bulk';
import type { Driver } from '../db/contract';
import type { BusinessDayRow } from '../db/rows';
import { eachSaleOfShifts } from '../sales/walk';
import { cashCounter, drawerExpected, rollupDayCash } from './cash';
import { type MovementRow, movementsOf } from './movements';
import { rollupDaySales, salesCounter } from './sales';
import type { StoredShift } from './scope';

/**
 * Before `blind` takes out what the cashier must not see. Always computed from the rows of now; the shift's own columns
 * keep what its close saw.
 */
type WholeShiftReport = ShiftFigures & {
  shift: StoredShift;
  movements: Omit<MovementRow, 'shift_number'>[];
};

export type WholeDayReport = DayFigures & {
  day: BusinessDayRow;
  /** By number. */
  shifts: StoredShift[];
  movements: MovementRow[];
};

/** What some shifts sold and what went through their drawers, in one reading of their orders. */
async function countShifts(db: Driver, shiftIds: string[]) {
  const sales = await salesCounter(db, shiftIds);
  const cash = await cashCounter(db, shiftIds);
  await eachSaleOfShifts(db, shiftIds, sale => {
    sales.add(sale);
    cash.add(sale);
  });
  return {
    salesOf: ({ id }: StoredShift) => sales.figuresOf(id),
    cashOf: ({ id }: StoredShift) => cash.drawers.of(id),
  };
}

export async function composeShiftReport(db: Driver, shift: StoredShift): Promise<WholeShiftReport> {
  const { salesOf, cashOf } = await countShifts(db, [shift.id]);
  const [sales, cash] = [salesOf(shift), cashOf(shift)];
  const movements = await movementsOf(db, [shift.id]);
  const openingFloat = shift.opening_float || 0;
  const expectedCash = drawerExpected({ openingFloat, ...cash });
  const countedCash = shift.given_up ? null : shift.counted_cash;
  return {
    shift,
    ...sales,
    ...cash,
    openingFloat,
    expectedOpening: shift.expected_opening || 0,
    expectedCash,
    countedCash,
    variance: countedCash === null ? null : countedCash - expectedCash,
    movements: movements.map(({ shift_number, ...movement }) => movement),
  };
}

export async function composeDayReport(db: Driver, day: BusinessDayRow): Promise<WholeDayReport> {
  return (await composeDayReports(db, [day]))[0]!;
}

/** The day's report with that of each of its shifts. */
export async function composeFullReport(db: Driver, day: BusinessDayRow) {
  const report = await composeDayReport(db, day);
  const shiftReports: WholeShiftReport[] = [];
  for (const shift of report.shifts) shiftReports.push(await composeShiftReport(db, shift));
  return { ...report, shiftReports };
}

/** The reports of several days, in the order given, for the statements of one. */
export async function composeDayReports(db: Driver, days: BusinessDayRow[]): Promise<WholeDayReport[]> {
  if (!days.length) return [];
  const shifts = await db.all<StoredShift>(
    `SELECT * FROM shifts WHERE business_day_id IN (${placeholders(days.length)}) ORDER BY shift_number`,
    days.map(day => day.id),
  );
  const ids = shifts.map(shift => shift.id);
  const { salesOf, cashOf } = await countShifts(db, ids);
  const movements = await movementsOf(db, ids);

  return days.map(day => {
    const ofDay = shifts.filter(shift => shift.business_day_id === day.id);
    const dayIds = new Set(ofDay.map(shift => shift.id));
    return finishDayReport(
      day,
      ofDay,
      rollupDaySales(ofDay.map(salesOf)),
      rollupDayCash(ofDay.map(cashOf)),
      movements.filter(movement => dayIds.has(movement.shift_id)),
    );
  });
}

function finishDayReport(
  day: BusinessDayRow,
  shifts: StoredShift[],
  sales: SalesFigures,
  cash: CashFigures,
  movements: MovementRow[],
): WholeDayReport {
  const { openingFloat, countedCash, handoverDrop, handoverUnknown } = reckonDrawers(shifts);
  const expectedCash = drawerExpected({ openingFloat, ...cash, handoverDrop });
  return {
    day,
    shifts,
    ...sales,
    ...cash,
    openingFloat,
    expectedCash,
    countedCash,
    variance: countedCash === null || handoverUnknown ? null : countedCash - expectedCash,
    handoverDrop,
    handoverUnknown,
    movements,
  };
}

/**
 * What the day's drawers started and ended with. At a handover one cashier lifts the takings and the next
 * declares what is left, which is no shortage: so the day's variance is the sum of its shifts'.
 */
function reckonDrawers(shifts: StoredShift[]) {
  const reckoning = {
    openingFloat: 0,
    countedCash: null as number | null,
    handoverDrop: 0,
    handoverUnknown: false,
  };
  // A drawer that was given up is taken to hold what it should, beside those that somebody has counted.
  let uncounted = shifts.every(({ given_up }) => given_up);
  let counted = 0;
  for (const drawer of drawersOf(shifts)) {
    let before: StoredShift | undefined;
    for (const shift of drawer) {
      const float = shift.opening_float || 0;
      if (!before) reckoning.openingFloat += float;
      else if (before.counted_cash === null) reckoning.handoverUnknown = true;
      else reckoning.handoverDrop += before.counted_cash - float;
      before = shift;
    }
    if (before?.counted_cash == null) uncounted = true;
    else counted += before.counted_cash;
  }
  if (!uncounted) reckoning.countedCash = counted;
  return reckoning;
}

/** Each device's shifts in the order in which they stood at the drawer. */
function drawersOf(shifts: StoredShift[]): StoredShift[][] {
  // A shift that a till sends late gets the day's highest number but keeps its early opening time.
  return [...groupedBy(shifts.toSorted(byOpening), shift => shift.device_id ?? '').values()];
}

const byOpening = (a: StoredShift, b: StoredShift) =>
  a.opened_at === b.opened_at ? a.shift_number - b.shift_number : a.opened_at < b.opened_at ? -1 : 1;

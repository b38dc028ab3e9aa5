import { localParts } from '../../../shared/days';
import { HALF_FILS } from '../../../shared/money/fils';
import {
  type CashDrawerReport,
  type DrawerDay,
  MOST_MOVEMENTS,
  type WindowShift,
} from '../../../shared/reports/drawer';
import { tally } from '../../../shared/tally';
import type { Driver } from '../../db/contract';
import { resolveWindow, tzFromQuery } from '../../sales/window';
import { mostRows, periodOf, type Query } from '../query';
import { totalsOf } from '../takings';
import { drawerTotals, latestOf, loadWindowMovements, loadWindowShifts, MOST_SHIFTS_ON_PAGE } from './shifts';

export async function cashDrawer(db: Driver, query: Query): Promise<CashDrawerReport> {
  const window = resolveWindow(query);
  const shifts = await loadWindowShifts(db, window);
  const { expected_cash: expected, shifts_counted: counted, ...sums } = drawerTotals(shifts);
  const short_shifts = shifts.filter(({ variance }) => (variance ?? 0) < -HALF_FILS).length;
  const over_shifts = shifts.filter(({ variance }) => (variance ?? 0) > HALF_FILS).length;
  return {
    ...periodOf(window),
    totals: {
      shifts: shifts.length,
      closed: shifts.filter(({ status }) => status === 'closed').length,
      counted,
      ...sums,
      ...totalsOf(shifts, 'cash_returns', 'cash_tips'),
      expected,
      short_shifts,
      over_shifts,
      balanced_shifts: counted - short_shifts - over_shifts,
    },
    shifts: latestOf(shifts, query),
    truncated: shifts.length > mostRows(query, MOST_SHIFTS_ON_PAGE),
    movements: await loadWindowMovements(db, window, MOST_MOVEMENTS.drawer),
    trend: trendOf(shifts, tzFromQuery(query)),
  };
}

function trendOf(shifts: WindowShift[], tz: number | null): DrawerDay[] {
  const days = tally(key => ({ key, opened: [] as WindowShift[] }));
  for (const shift of shifts) {
    const day = localParts(shift.opened_at, tz);
    if (day) days.of(day.ymd).opened.push(shift);
  }
  return days.inKeyOrder().map(({ key, opened }) => {
    const { cash_sales, variance, variance_abs, shifts_counted: counted } = drawerTotals(opened);
    return { key, shifts: opened.length, cash_sales, variance, variance_abs, counted };
  });
}

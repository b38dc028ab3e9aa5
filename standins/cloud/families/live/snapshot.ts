import { DAY_MS, nowIso, nowMs } from '../../../../server/clock';
import type { BusinessDayRow, ShiftRow } from '../../../../server/db/rows';
import { eachSale } from '../../../../server/sales/walk';
import { composeDayReports, composeShiftReport } from '../../../../server/shifts/reports';
import { isStaleDay } from '../../../../server/shifts/staleDay';
import { r3, sumOf } from '../../../../shared/money/fils';
import { tally } from '../../../../shared/tally';
import type { LiveShift, LiveSnapshot } from '../../../../shared/web/live';
import { db } from '../../database/handle';
import {
  type Branch,
  branchesInView,
  devicesAt,
  healthCounts,
  isActive,
  isSilent,
  isTill,
  minutesSince,
} from './devices';

/** Three polls that went unanswered. */
const STALE_AFTER_SECONDS = 90;

/**
 * A branch's today is its business day, which may go on past midnight and end there, else the calendar day at `tz`. A
 * sale counts as it does in the sales reports.
 */
export async function liveSnapshot(branchId: string, tz: number): Promise<LiveSnapshot> {
  const branches = await branchesInView(branchId);
  const sold = tally(() => ({ sales: 0, orders: 0 }));
  const today = todayAt(tz);
  const latest = await db.all<BranchDay>(
    `SELECT * FROM business_days WHERE status = 'open' OR (opened_at < ? AND closed_at >= ?) ORDER BY opened_at`,
    today.fromISO,
    today.fromISO,
  );
  const days: BranchDay[] = [];
  for (const day of new Map(latest.map(day => [day.branch_id, day])).values()) {
    // One that nobody ended stays open until the next morning's first sale.
    if (!(await isStaleDay(db, day, nowIso()))) days.push(day);
  }
  (await composeDayReports(db, days)).forEach(({ grossSales, ordersCount }, at) => {
    const branch = sold.of(days[at]!.branch_id);
    branch.sales += grossSales;
    branch.orders += ordersCount;
  });
  await eachSale(db, today, sale => {
    if (!sale.counted || days.some(day => day.branch_id === sale.branch_id)) return;
    const branch = sold.of(sale.branch_id);
    branch.sales += sale.total;
    branch.orders++;
  });
  const shifts = await db.all<OpenShift>("SELECT * FROM shifts WHERE status = 'open' ORDER BY opened_at");
  const open_shifts: LiveShift[] = [];
  for (const shift of shifts) open_shifts.push(await liveShift(shift, branches));

  const all = [...sold.values()];
  const byBranch = branches
    .filter(branch => isActive(branch) || sold.has(branch.id) || branchId)
    .map(({ id, name }) => ({
      branch_id: id,
      branch_name: name,
      ...takings(sold.of(id).sales, sold.of(id).orders),
      open_shifts: shifts.filter(shift => shift.branch_id === id).length,
    }))
    .sort((a, b) => b.sales - a.sales);
  const tills = (await devicesAt(branches)).filter(isActive).filter(isTill);
  return {
    needs_all_branches: !branchId,
    stale_after_seconds: STALE_AFTER_SECONDS,
    totals: {
      ...takings(sumOf(all.map(({ sales }) => sales)), sumOf(all.map(({ orders }) => orders))),
      open_shifts: shifts.length,
      branches: byBranch.length,
    },
    open_shifts,
    today: byBranch,
    devices: { ...healthCounts(tills), total: tills.length, offline_tills: tills.filter(isSilent) },
  };
}

function todayAt(tz: number) {
  const offset = tz * 60_000;
  const midnight = Math.floor((nowMs() - offset) / DAY_MS) * DAY_MS + offset;
  return { fromISO: new Date(midnight).toISOString(), toISO: new Date(midnight + DAY_MS).toISOString() };
}

const takings = (sales: number, orders: number) => ({
  sales: r3(sales),
  orders,
  avg_ticket: orders > 0 ? r3(sales / orders) : 0,
});

type BranchDay = BusinessDayRow & { branch_id: string };
type OpenShift = ShiftRow & { branch_id: string };

async function liveShift(shift: OpenShift, branches: Branch[]): Promise<LiveShift> {
  const { grossSales, ordersCount, expectedCash } = await composeShiftReport(db, shift);
  return {
    id: shift.id,
    branch_name: branches.find(({ id }) => id === shift.branch_id)?.name ?? shift.branch_id,
    shift_number: shift.shift_number,
    cashier_name: shift.cashier_name || undefined,
    open_minutes: minutesSince(shift.opened_at),
    sales: r3(grossSales),
    orders: ordersCount,
    cash_expected: r3(expectedCash),
  };
}

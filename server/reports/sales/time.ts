import { DAY_PARTS, DOW_KEYS, dayPartOf, HOUR_KEYS, perEach, shareOf } from '../../../shared/reports/figures';
import type { PeakCell, TimeReport } from '../../../shared/reports/sales';
import type { Driver } from '../../db/contract';
import { eachSale } from '../../sales/walk';
import { resolveWindow, tzFromQuery } from '../../sales/window';
import { localClock } from '../localClock';
import { periodOf, type Query } from '../query';
import { addOrder, emptyPeakMatrix, noTakings, totalOf, withAverage } from '../takings';

/** At which hours and on which weekdays the shop sells. */
export async function time(db: Driver, query: Query): Promise<TimeReport> {
  const window = resolveWindow(query);
  const local = localClock(tzFromQuery(query));
  const all = noTakings();
  const peak = emptyPeakMatrix();
  const days = new Set<string>();
  await eachSale(db, window, sale => {
    const at = sale.counted && local(sale.at);
    if (!at) return;
    addOrder(all, sale.total);
    addOrder(peak[at.dow]![at.hour]!, sale.total);
    days.add(at.ymd);
  });

  const traded = peak
    .flatMap((hours, dow) => hours.map((cell, hour) => ({ dow, hour, ...cell })))
    .filter(cell => cell.orders > 0);
  const rowsBy = <Key>(keys: readonly Key[], keyOf: (cell: PeakCell) => Key | undefined) =>
    keys.map(key => {
      const cells = traded.filter(cell => keyOf(cell) === key);
      const revenue = totalOf(cells, 'revenue');
      return { key, orders: totalOf(cells, 'orders'), revenue, pct: shareOf(revenue, all.revenue) };
    });
  return {
    ...periodOf(window),
    totals: {
      ...withAverage(all),
      active_days: days.size,
      revenue_per_active_day: perEach(all.revenue, days.size),
    },
    peak,
    by_hour: rowsBy(HOUR_KEYS, cell => HOUR_KEYS[cell.hour]),
    by_dow: rowsBy(DOW_KEYS, cell => DOW_KEYS[cell.dow]),
    by_daypart: rowsBy(DAY_PARTS, cell => dayPartOf(cell.hour)),
    busiest: traded.toSorted((a, b) => b.revenue - a.revenue)[0] ?? null,
    quietest: traded.toSorted((a, b) => a.revenue - b.revenue)[0] ?? null,
  };
}

import { shareOf } from '../../../shared/reports/figures';
import type { InventoryDashboardReport } from '../../../shared/reports/stock';
import { tally } from '../../../shared/tally';
import type { Driver } from '../../db/contract';
import { localToday, startOfLocalDay } from '../../localDays';
import { eachSale } from '../../sales/walk';
import { type ReportWindow, resolveWindow, tzFromQuery } from '../../sales/window';
import { localClock } from '../localClock';
import { periodOf, type Query } from '../query';
import { totalOf } from '../takings';
import { countExpiring, isLow, readStockByLocation, stockOfAllLocations } from './onHand';
import { wasteOf } from './waste';

const MOST_VALUABLE = 8;

/** The value that lies in stock, and what the food cost when it was sold, as the profit reports have it. */
export async function inventoryDashboard(db: Driver, query: Query): Promise<InventoryDashboardReport> {
  const window = resolveWindow(query);
  const here = await readStockByLocation(db);
  const stock = (await stockOfAllLocations(db)) ?? here;
  const items = tally(() => ({ name: '', value: 0 }));
  for (const { id, name, quantity, avg_cost } of stock) {
    items.of(id).name ||= name;
    items.of(id).value += quantity * avg_cost;
  }
  const days = await foodCostByDay(db, window, tzFromQuery(query) ?? 0);
  const [revenue_ex_tax, cogs_theoretical] = [totalOf(days, 'revenue_ex_tax'), totalOf(days, 'cogs')];
  const waste = await wasteOf(db, window);
  return {
    ...periodOf(window),
    kpis: {
      total_value: totalOf([...items.values()], 'value'),
      unknown_cost_count: stock.filter(({ quantity, avg_cost }) => quantity !== 0 && !(avg_cost > 0)).length,
      revenue: totalOf(days, 'revenue'),
      revenue_ex_tax,
      cogs_theoretical,
      food_cost_pct: shareOf(cogs_theoretical, revenue_ex_tax),
      waste_cost: waste.cost,
      low_stock_count: here.filter(isLow).length,
      expiring_count: await countExpiring(db, query, startOfLocalDay(localToday())!),
      inventory_items: stock.length,
    },
    valuation_top: items.highestFirst(({ value }) => value).slice(0, MOST_VALUABLE),
    food_cost_trend: days,
    waste_by_reason: waste.reasons.map(({ reason, cost }) => ({ reason, cost })),
  };
}

async function foodCostByDay(db: Driver, window: ReportWindow, tz: number) {
  const local = localClock(tz);
  const days = tally(name => ({ name, revenue: 0, revenue_ex_tax: 0, cogs: 0 }));
  await eachSale(db, window, sale => {
    if (!sale.counted) return;
    const day = days.of(local(sale.at)?.ymd ?? sale.date.slice(0, 10));
    day.revenue += sale.total;
    day.revenue_ex_tax += sale.earned.net_sales;
    day.cogs += sale.earned.cogs;
  });
  return days.inKeyOrder();
}

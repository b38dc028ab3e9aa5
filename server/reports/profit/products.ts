import { r3 } from '../../../shared/money/fils';
import { isLoss } from '../../../shared/money/profit';
import { groupProfitLines } from '../../../shared/money/profitGroups';
import { shareOf } from '../../../shared/reports/figures';
import {
  type GrossProfitReport,
  type GrossProfitRow,
  LOW_MARGIN_PCT,
  type ProfitProductsReport,
} from '../../../shared/reports/profit';
import { tally } from '../../../shared/tally';
import type { Driver } from '../../db/contract';
import { readChoice } from '../../http/body';
import { productLabels } from '../labels';
import { localClock } from '../localClock';
import { periodOf, type Query } from '../query';
import { type ProfitWindow, profitForWindow, profitWindow } from './window';

export async function profitProducts(db: Driver, query: Query): Promise<ProfitProductsReport> {
  const window = profitWindow(query);
  const by = readChoice(query.by, ['product', 'category']);
  const { taxRate, totals, rows } = await profitBy(db, window, by);
  const goods = rows.filter(row => !row.special);
  const [best] = goods;
  return {
    ...periodOf(window),
    by,
    tax_rate: taxRate,
    totals,
    summary: {
      count: goods.length,
      top: best ? { key: best.key, name: best.name, profit: best.profit } : null,
      loss_count: goods.filter(isLoss).length,
      low_count: goods.filter(row => row.margin_pct !== null && row.margin_pct < LOW_MARGIN_PCT).length,
      unknown_count: goods.filter(row => row.unknown_cost).length,
    },
    rows,
  };
}

async function profitBy(db: Driver, window: ProfitWindow, by: 'product' | 'category') {
  const groups = groupProfitLines(await productLabels(db), by);
  const profit = await profitForWindow(db, window, sale => {
    if (sale.counted) groups.add(sale.earned, sale.lines);
  });
  return { ...profit, rows: groups.rows() };
}

/** The same figures in an older shape, for callers from outside; no screen reads it. */
export async function grossProfit(db: Driver, query: Query): Promise<GrossProfitReport> {
  const window = profitWindow(query);
  const by = readChoice(query.by, ['day', 'product', 'category']);
  const { totals, rows } = by === 'day' ? await grossByDay(db, window) : await grossByGoods(db, window, by);
  const { net_sales: revenue, cogs, gross_profit } = totals;
  return {
    ...periodOf(window),
    by,
    rows,
    totals: { name: 'total', revenue, cogs, gross_profit, gross_margin_pct: shareOf(gross_profit, revenue) },
  };
}

async function grossByDay(db: Driver, window: ProfitWindow) {
  const local = localClock(window.tz);
  const days = tally(name => ({ name, revenue: 0, cogs: 0 }));
  const { totals } = await profitForWindow(db, window, sale => {
    if (!sale.counted) return;
    const day = days.of(local(sale.at)?.ymd ?? '');
    day.revenue += sale.earned.net_sales;
    day.cogs += sale.earned.cogs;
  });
  const rows = days.inKeyOrder().map(
    ({ name, revenue, cogs }): GrossProfitRow => ({
      name,
      revenue: r3(revenue),
      cogs: r3(cogs),
      gross_profit: r3(revenue - cogs),
      gross_margin_pct: shareOf(revenue - cogs, revenue),
    }),
  );
  return { totals, rows };
}

async function grossByGoods(db: Driver, window: ProfitWindow, by: 'product' | 'category') {
  const { totals, rows: groups } = await profitBy(db, window, by);
  const rows = groups.map(
    (row): GrossProfitRow => ({
      key: row.key,
      name: row.name,
      revenue: row.net_sales,
      cogs: row.cogs,
      qty: row.qty_net,
      gross_profit: row.profit,
      gross_margin_pct: row.margin_pct ?? 0,
    }),
  );
  return { totals, rows };
}

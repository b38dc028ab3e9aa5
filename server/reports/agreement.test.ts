import { expect, test } from 'vitest';
import { openCafe } from '../../demo/cafe';
import { writeHistory } from '../../demo/history';
import { mapTuple } from '../../shared/mapTuple';
import { sumOf } from '../../shared/money/fils';
import type { WholeDayReport } from '../../shared/shiftReports';
import { openTestShop, setTime } from '../../test/shop';

const PERIOD = 'from=2026-02-26T21:00:00.000Z&to=2026-03-12T20:59:59.999Z&tz=-180';

test('every report of a fortnight agrees with the day reports of the till', async () => {
  setTime('2026-03-12T20:30:00.000Z');
  const shop = await openTestShop();
  await openCafe(shop.db);
  await writeHistory(shop.db, { days: 14 });
  const read = async (path: string) => (await shop.get(`/api/${path}`)).body;
  const report = (name: string) => read(`reports/${name}${name.includes('?') ? '&' : '?'}${PERIOD}`);

  const days: WholeDayReport[] = [];
  for (const { id } of await read('days')) days.push(await read(`days/${id}/report`));
  const till = (of: (day: WholeDayReport) => number | null) => sumOf(days.map(day => of(day) ?? 0));
  const [gross, tax, discounts, refunds, cash, variance] = mapTuple(
    ['grossSales', 'tax', 'discountsTotal', 'returnsTotal', 'cashSales', 'variance'],
    field => till(day => day[field]),
  );
  const orders = till(day => day.ordersCount);
  expect(Math.min(gross, discounts, refunds, cash)).toBeGreaterThan(0);

  const [analytics, time, profit, month, drawer, staff, loss, customers, payments, returns, tips] =
    await Promise.all(
      'sales-analytics time profit business-days cash-drawer staff loss customers payments-tax returns tips'
        .split(' ')
        .map(report),
    );
  const overview = await read('dashboard?startDate=2026-02-27&endDate=2026-03-12&tz=-180');
  const figures: [name: string, reported: number, expected: number][] = [
    ['analytics', analytics.summary.revenue, gross],
    ['analytics: orders', analytics.summary.orders, orders],
    // The till's report leaves promotions out of its discounts.
    ['analytics: discounts', analytics.discounts.manual_total, discounts],
    ['peak hours', time.totals.revenue, gross],
    ['profit: sales', profit.totals.gross_sales, gross],
    ['profit: tax', profit.totals.sales_tax, tax],
    ['profit: refunds', profit.totals.returns_gross, refunds],
    ['month', month.totals.grossSales, gross],
    ['month: difference', month.totals.variance, variance],
    ['drawer: cash', drawer.totals.cash_sales, cash],
    ['drawer: difference', drawer.totals.variance, variance],
    ['staff', staff.totals.revenue, gross],
    ['staff: difference', staff.totals.variance, variance],
    ['staff: refunds', staff.totals.return_value, refunds],
    ['loss: sales', loss.totals.net_sales, gross],
    ['loss: discounts', loss.discounts.manual, discounts],
    ['loss: refunds', loss.totals.returns, refunds],
    ['customers', customers.totals.revenue + customers.totals.walkin_revenue, gross],
    ['payments: cash', payments.totals.cash, cash],
    ['payments: tax', payments.tax.tax_collected, tax],
    ['returns', returns.total, refunds],
    ['tips', tips.total, till(day => day.tipsTotal)],
    ['overview', overview.grandTotalSales, gross],
    ['overview: cash', overview.cashReceived, cash],
    ['overview: orders', overview.ordersCount, orders],
  ];
  for (const dim of ['order_type', 'channel', 'cashier', 'day', 'hour', 'dow', 'daypart', 'tax', 'payment']) {
    const { rows } = await report(`sales-by?dim=${dim}`);
    figures.push([`by ${dim}`, sumOf(rows.map((row: { revenue: number }) => row.revenue)), gross]);
  }
  expect(figures.filter(([, reported, expected]) => !(Math.abs(reported - expected) < 0.01))).toEqual([]);
  expect(till(day => Math.abs(day.handoverDrop))).toBe(0);
});

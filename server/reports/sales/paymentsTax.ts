import { r3 } from '../../../shared/money/fils';
import type { PaymentMix, PaymentsTaxReport, TaxSummary } from '../../../shared/reports/sales';
import { tally } from '../../../shared/tally';
import type { Driver } from '../../db/contract';
import { refundsWithTax } from '../../sales/refundTax';
import type { Sale } from '../../sales/sale';
import { getTaxRate, withBranchPolicy } from '../../sales/tax';
import { eachSale } from '../../sales/walk';
import { type ReportWindow, resolveWindow, tzFromQuery } from '../../sales/window';
import { getSettings } from '../../settings/record';
import { localClock } from '../localClock';
import { periodOf, type Query } from '../query';
import { totalOf, totalsOf } from '../takings';

type Received = Omit<PaymentMix, 'total'>;

export const nothingReceived = (): Received => ({ cash: 0, card: 0, wallet: 0, other: 0 });

export function addPayments(received: Received, { payments }: Sale): void {
  for (const { method, amount } of payments) {
    if (method === 'Cash') received.cash += amount;
    else if (method === 'Card') received.card += amount;
    else if (method === 'Wallet') received.wallet += amount;
    else received.other += amount;
  }
}

export async function paymentsTax(db: Driver, query: Query): Promise<PaymentsTaxReport> {
  const window = resolveWindow(query);
  const local = localClock(tzFromQuery(query) ?? 0);
  const days = tally(date => ({ date, ...nothingReceived() }));
  const sold = noTax();

  await eachSale(db, window, sale => {
    if (sale.cancelled) return;
    // Also what was taken on a bill that is still open.
    if (sale.payments.length > 0) addPayments(days.of(local(sale.at)?.ymd ?? sale.date.slice(0, 10)), sale);
    if (!sale.counted) return;
    addTax(sold, sale);
  });

  const byDay = days.inKeyOrder().map(day => ({ ...day, total: day.cash + day.card + day.wallet }));
  return {
    ...periodOf(window),
    byDay,
    totals: totalsOf(byDay, 'cash', 'card', 'wallet', 'other', 'total'),
    tax: await taxSummary(db, window, sold),
  };
}

/** `rates` are texts such as '8 16', because most sales have the same. */
type TaxSum = { gross: number; tax: number; rates: Set<string> };

export const noTax = (): TaxSum => ({ gross: 0, tax: 0, rates: new Set() });

export function addTax(sum: TaxSum, { total, tax, tax_rate, line_tax_rates }: Sale): void {
  sum.gross += total;
  sum.tax += tax;
  sum.rates.add(line_tax_rates || String(tax_rate));
}

export async function taxSummary(db: Driver, window: ReportWindow, sum: TaxSum): Promise<TaxSummary> {
  const settings = await withBranchPolicy(db, await getSettings(db, ['tax_enabled', 'tax_name']));
  const rate = await getTaxRate(db);
  const applied = new Set([...sum.rates].flatMap(text => text.split(' ').map(Number)));
  return {
    enabled: Boolean(settings.tax_enabled),
    rate,
    rates: applied.size > 0 ? [...applied].sort((a, b) => a - b) : [rate],
    current_rate_only: false,
    name: settings.tax_name?.trim() || 'Tax',
    gross: sum.gross,
    tax_collected: sum.tax,
    net: sum.gross - sum.tax,
    // Without the r3, a trace of a fils would be left where no refund held any tax.
    tax_returned: r3(totalOf(await refundsWithTax(db, window), 'tax')),
  };
}

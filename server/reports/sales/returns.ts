import type { RefundRow } from '../../../shared/reports/loss';
import type { RefundGroup, ReturnsReport } from '../../../shared/reports/sales';
import { tally } from '../../../shared/tally';
import type { Driver } from '../../db/contract';
import { resolveWindow } from '../../sales/window';
import { readRefunds } from '../discountsVoidsRefunds';
import { keyOf } from '../labels';
import { mostRows, periodOf, type Query } from '../query';
import { totalOf } from '../takings';

const MOST_ON_PAGE = 200;

export async function returns(db: Driver, query: Query): Promise<ReturnsReport> {
  const window = resolveWindow(query);
  const refunds = await readRefunds(db, window);
  return {
    ...periodOf(window),
    count: refunds.length,
    total: totalOf(refunds, 'amount'),
    byReason: refundsBy(refunds, 'reason'),
    byCashier: refundsBy(refunds, 'cashier_name'),
    byMethod: refundsBy(refunds, 'method'),
    rows: refunds.slice(0, mostRows(query, MOST_ON_PAGE)),
  };
}

export function refundsBy(refunds: RefundRow[], field: 'reason' | 'cashier_name' | 'method'): RefundGroup[] {
  const groups = tally(name => ({ name, count: 0, amount: 0 }));
  for (const refund of refunds) {
    const group = groups.of(keyOf(refund[field]));
    group.count += 1;
    group.amount += refund.amount;
  }
  return groups.highestFirst(group => group.amount);
}

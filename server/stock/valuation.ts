import type { ValuationReport, ValuedItem } from '../../shared/reports/stock';
import type { ValuationRow } from './itemQueries';

export const worthOf = ({ quantity, avg_cost }: ValuationRow): number => quantity * avg_cost;

export const hasUnknownCost = ({ quantity, avg_cost }: ValuationRow): boolean =>
  avg_cost <= 0 && quantity !== 0;

/** What the stock is worth at its average cost. */
export const valuationOf = (rows: ValuationRow[]): ValuationReport =>
  reportOf(
    rows.map(item => ({
      ...item,
      value: worthOf(item),
      unknown_cost: hasUnknownCost(item),
      negative: item.quantity < 0,
    })),
  );

/** The most valuable items first. */
export const reportOf = (items: ValuedItem[]): ValuationReport => ({
  total_value: items.reduce((sum, { value }) => sum + value, 0),
  unknown_cost_count: items.filter(item => item.unknown_cost).length,
  item_count: items.length,
  items: items.toSorted((a, b) => b.value - a.value),
});

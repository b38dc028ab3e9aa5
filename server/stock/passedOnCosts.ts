import { groupedBy } from '../../shared/groupedBy';
import { allByIds } from '../db/bulk';
import type { Transaction } from '../db/contract';
import { updateRow } from '../db/row';
import type { PurchaseOrderLineRow } from '../db/rows';
import { purchasesSince, rewriteLines } from '../expenses/book';
import { readText } from '../http/body';
import { type AvgCosts, costsOf, isSameCost, keptCosts } from './avgCost';
import { itemFactorOf } from './receivedUnits';

/** Goods that left as if they had never come, and what their item costs today, without them and with them. */
export type LeftGoods = { itemId: string; costs: AvgCosts; today: AvgCosts };

/** A line of an order or of a quick stock-in. */
type NotedLine = Parameters<typeof keptCosts>[0] & {
  inventory_id?: unknown;
  stocked_in?: unknown;
  item_factor?: unknown;
};

/**
 * What came in after goods that left was noted with the average cost that these had made. It gets the one from before
 * them instead: once it is undone as well, the price of neither is left.
 */
export async function passOnCosts(tx: Transaction, since: number, left: LeftGoods[]): Promise<void> {
  if (left.length === 0) return;
  const purchases = await purchasesSince(tx, since);
  const orderLines = await allByIds<PurchaseOrderLineRow>(
    tx,
    purchases.flatMap(({ po_id }) => po_id || []),
    ids => `SELECT * FROM purchase_order_lines WHERE po_id IN (${ids})`,
  );
  const stockIns = purchases.filter(({ po_id }) => !po_id);
  const noted = groupedBy<NotedLine, string>(
    [...orderLines, ...stockIns.flatMap(({ lines }) => lines)],
    line => readText(line.inventory_id) || readText(line.stocked_in),
  );
  const changed = new Set<NotedLine>();
  for (const { itemId, costs, today } of left) {
    for (const line of correctCosts(noted.get(itemId) ?? [], costs, today)) changed.add(line);
  }
  for (const line of orderLines.filter(line => changed.has(line))) {
    const { avg_cost_before, avg_cost_after } = line;
    await updateRow(tx, 'purchase_order_lines', line.id, { avg_cost_before, avg_cost_after });
  }
  for (const { id, lines } of stockIns) {
    if (lines.some(line => changed.has(line))) await rewriteLines(tx, id, lines);
  }
}

/** Corrects the lines of one item, and gives those that it changed. */
function correctCosts(
  lines: NotedLine[],
  { avg_cost_before, avg_cost_after: made }: AvgCosts,
  today?: AvgCosts,
): NotedLine[] {
  if (isSameCost(avg_cost_before, made)) return [];
  const changed: NotedLine[] = [];
  const madeLater = new Set<number>();
  for (const line of lines) {
    const each = itemFactorOf(line) ?? 1;
    const kept = keptCosts(line, each);
    if (!kept || !isSameCost(kept.avg_cost_before, made)) continue;
    const isLast = today && isSameCost(kept.avg_cost_after, today.avg_cost_after);
    if (!isLast) madeLater.add(kept.avg_cost_after);
    const avg_cost_after = isLast ? today.avg_cost_before : kept.avg_cost_after;
    Object.assign(line, costsOf(each, { avg_cost_before, avg_cost_after }));
    changed.push(line);
  }
  const later = [...madeLater].flatMap(avg_cost_after =>
    correctCosts(lines, { avg_cost_before, avg_cost_after }),
  );
  return [...changed, ...later];
}

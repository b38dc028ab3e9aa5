import { parseJsonArray } from '../../shared/json';
import { numberOf } from '../../shared/money/fils';
import type { RunOutput } from '../../shared/stock/preps';
import { nowIso } from '../clock';
import type { Driver, Transaction } from '../db/contract';
import { updateRow } from '../db/row';
import type { InventoryRow, ProductionRunRow, PurchaseOrderLineRow } from '../db/rows';
import { purchasedSince } from '../expenses/book';
import { changeStockPurchases } from '../expenses/stockPurchase';
import {
  type AvgCosts,
  avgCostWithout,
  costsOf,
  isSameCost,
  keptCosts,
  lockStock,
  type Mistake,
} from './avgCost';
import { stockLinks } from './ownStock';
import { itemFactorOf } from './receivedUnits';

/** When the row was written whose id that is. */
export const momentOfId = (id: string): number => Number(/\d{13}/.exec(id)?.[0] ?? 0);

/** The stock items of which priced goods have come in after that moment, bought or made. */
export async function itemsInSince(db: Driver, ms: number): Promise<Set<unknown>> {
  const bought = (await purchasedSince(db, ms)).filter(({ cost }) => numberOf(cost) > 0);
  const runs = await db.all<Pick<ProductionRunRow, 'outputs'>>(
    'SELECT outputs FROM production_runs WHERE id > ?',
    `run_${ms + 1}`,
  );
  const made = runs
    .flatMap(({ outputs }) => parseJsonArray<RunOutput>(outputs))
    .filter(({ cost }) => cost > 0);
  return new Set([...bought, ...made].map(({ inventory_id }) => inventory_id));
}

type Undone = Omit<Mistake, 'isLatest'> & {
  /** The product as which the goods came in, and how much of the item one of it is. */
  product?: { id: string; each: number };
};

export type UndoArrival = (
  item: Pick<InventoryRow, 'id' | 'quantity' | 'avg_cost'>,
  undone: Undone,
) => Promise<void>;

/**
 * Takes back what a document brought into stock by mistake, the last line first. `writtenAt` is when its last goods
 * came in, in milliseconds.
 */
export async function undoingOf(tx: Transaction, writtenAt: number): Promise<UndoArrival> {
  await lockStock(tx);
  const comeSince = await itemsInSince(tx, writtenAt);
  return async (item, { product, ...arrival }) => {
    const isLatest = !comeSince.has(item.id);
    const avgCost = avgCostWithout(item, { ...arrival, isLatest });
    if (arrival.costs && !isLatest) {
      await passOnCosts(tx, item.id, arrival.costs, {
        avg_cost_before: avgCost,
        avg_cost_after: item.avg_cost,
      });
    }
    // Also below 0: what was sold of these goods came from nowhere.
    await tx.run(
      'UPDATE inventory SET quantity = quantity - ?, avg_cost = ?, lastUpdated = ? WHERE id = ?',
      arrival.quantity,
      avgCost,
      nowIso(),
      item.id,
    );
    if (avgCost === item.avg_cost) return;
    if (product)
      await tx.run('UPDATE products SET cost = ? WHERE id = ?', avgCost * product.each, product.id);
    // A delivery since may have copied the average onto the product, whatever the undone goods came in as.
    for (const { product_id, quantity: each } of await stockLinks(tx, { inventory_id: item.id })) {
      await tx.run(
        'UPDATE products SET cost = ? WHERE id = ? AND ABS(cost - ?) < 0.000000001',
        avgCost * each,
        product_id,
        item.avg_cost * each,
      );
    }
  };
}

/**
 * What came in after the goods that are undone was noted with the average cost that these had made. It gets the one from
 * before them instead: once it is undone as well, the price of neither is left. `today` is what the item costs without
 * the goods, and with them.
 */
async function passOnCosts(
  tx: Transaction,
  itemId: string,
  { avg_cost_before, avg_cost_after: made }: AvgCosts,
  today?: AvgCosts,
): Promise<void> {
  if (isSameCost(avg_cost_before, made)) return;
  const madeLater = new Set<number>();
  function corrected(line: Parameters<typeof keptCosts>[0] & { item_factor?: unknown }): AvgCosts | null {
    const each = itemFactorOf(line) ?? 1;
    const kept = keptCosts(line, each);
    if (!kept || !isSameCost(kept.avg_cost_before, made)) return null;
    const isLast = today && isSameCost(kept.avg_cost_after, today.avg_cost_after);
    if (!isLast) madeLater.add(kept.avg_cost_after);
    const avg_cost_after = isLast ? today.avg_cost_before : kept.avg_cost_after;
    return costsOf(each, { avg_cost_before, avg_cost_after });
  }

  const lines = await tx.all<PurchaseOrderLineRow>(
    `SELECT * FROM purchase_order_lines
      WHERE (inventory_id = ? OR stocked_in = ?) AND avg_cost_before IS NOT NULL`,
    itemId,
    itemId,
  );
  for (const line of lines) {
    const costs = corrected(line);
    if (costs) await updateRow(tx, 'purchase_order_lines', line.id, costs);
  }
  await changeStockPurchases(tx, itemId, line => ({ ...line, ...corrected(line) }));
  for (const avg_cost_after of madeLater) {
    await passOnCosts(tx, itemId, { avg_cost_before, avg_cost_after });
  }
}

import { parseJsonArray } from '../../shared/json';
import { numberOf } from '../../shared/money/fils';
import type { RunOutput } from '../../shared/stock/preps';
import { nowIso } from '../clock';
import type { Driver, Transaction } from '../db/contract';
import type { InventoryRow, ProductionRunRow } from '../db/rows';
import { purchasesSince } from '../expenses/book';
import { avgCostWithout, lockStock, type Mistake } from './avgCost';
import { stockLinks } from './ownStock';
import { type LeftGoods, passOnCosts } from './passedOnCosts';

/** When the row was written whose id that is. */
export const momentOfId = (id: string): number => Number(/\d{13}/.exec(id)?.[0] ?? 0);

/** The stock items of which priced goods have come in after that moment, bought or made. */
export async function itemsInSince(db: Driver, ms: number): Promise<Set<unknown>> {
  const purchases = await purchasesSince(db, ms);
  const bought = purchases.flatMap(({ lines }) => lines).filter(({ cost }) => numberOf(cost) > 0);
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
 * Takes back what a document brought into stock by mistake: `work` undoes its lines, the last first. `writtenAt` is when
 * its last goods came in, in milliseconds.
 */
export async function undoArrivals(
  tx: Transaction,
  writtenAt: number,
  work: (undo: UndoArrival) => Promise<void>,
): Promise<void> {
  await lockStock(tx);
  const comeSince = await itemsInSince(tx, writtenAt);
  const left: LeftGoods[] = [];
  await work(async (item, { product, ...arrival }) => {
    const isLatest = !comeSince.has(item.id);
    const avgCost = avgCostWithout(item, { ...arrival, isLatest });
    if (arrival.costs && !isLatest) {
      const today = { avg_cost_before: avgCost, avg_cost_after: item.avg_cost };
      left.push({ itemId: item.id, costs: arrival.costs, today });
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
  });
  await passOnCosts(tx, writtenAt, left);
}

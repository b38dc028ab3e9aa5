import { parseJsonArray } from '../../shared/json';
import { numberOf } from '../../shared/money/fils';
import type { RunOutput } from '../../shared/stock/preps';
import { nowIso } from '../clock';
import type { Driver, Transaction } from '../db/contract';
import type { InventoryRow, ProductionRunRow } from '../db/rows';
import { purchasedSince } from '../expenses/book';
import { avgCostWithout, lockStock, type Mistake } from './avgCost';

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
    const avgCost = avgCostWithout(item, { ...arrival, isLatest: !comeSince.has(item.id) });
    // Also below 0: what was sold of these goods came from nowhere.
    await tx.run(
      'UPDATE inventory SET quantity = quantity - ?, avg_cost = ?, lastUpdated = ? WHERE id = ?',
      arrival.quantity,
      avgCost,
      nowIso(),
      item.id,
    );
    if (product && avgCost !== item.avg_cost) {
      await tx.run('UPDATE products SET cost = ? WHERE id = ?', avgCost * product.each, product.id);
    }
  };
}

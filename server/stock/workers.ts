import type { Worker } from '../backend';
import { type Driver, inTransaction } from '../db/contract';
import { oncePerFile } from '../db/markers';
import { queueAgain } from '../sync/outbox';

export const stockWorkers: Worker[] = [
  { when: 'database', start: backfillInventoryAvgCost, failure: '[Inventory cost backfill] failed: ' },
];

/** Average costs once stayed here. Each is sent to the cloud once; what has none has nothing to correct. */
export async function backfillInventoryAvgCost(db: Driver): Promise<void> {
  await inTransaction(db, tx =>
    oncePerFile(tx, 'inventory_avg_cost_v1', () => queueAgain(tx, 'inventory', 'avg_cost > 0')),
  );
}

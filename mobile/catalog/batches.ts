import { setImmediate as letRequestsIn } from 'node:timers/promises';
import { behindSavepoint, type Driver, inLightTransaction, type Transaction } from '../../server/db/contract';

/** A sale waits for one batch at most. */
const BATCH = 100;

/** Short transactions, with the till's requests in between. They reach the disk with the fingerprint after them. */
export async function inBatches<Item>(
  db: Driver,
  items: Item[],
  work: (tx: Transaction, batch: Item[]) => Promise<unknown>,
) {
  for (let start = 0; start < items.length; start += BATCH) {
    await letRequestsIn();
    await inLightTransaction(db, tx => work(tx, items.slice(start, start + BATCH)));
  }
}

/** All of one item's writes, or none of them. */
export async function asOne(tx: Transaction, write: () => Promise<unknown>): Promise<void> {
  const failure = await behindSavepoint(tx, write);
  if (failure) throw failure;
}

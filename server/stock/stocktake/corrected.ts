import { BULK_PARAM_CAP, paddedChunks, placeholders } from '../../db/bulk';
import type { Transaction } from '../../db/contract';

/**
 * Call it where the books of these items are put right and no goods move: an undone delivery, a typed quantity. An open
 * count would take the change for goods that came or went, so it no longer knows what the books had when it was made.
 */
export async function forgetBookedWhenCounted(tx: Transaction, itemIds: Iterable<string>): Promise<void> {
  for (const ids of paddedChunks([...new Set(itemIds)], BULK_PARAM_CAP)) {
    await tx.run(
      `UPDATE stocktake_lines
          SET booked_qty = NULL
        WHERE booked_qty IS NOT NULL
          AND session_id IN (SELECT id FROM stocktake_sessions WHERE status = 'open')
          AND inventory_id IN (${placeholders(ids.length)})`,
      ids,
    );
  }
}

import { nowIso } from '../clock';
import type { Transaction } from '../db/contract';

/**
 * The party sits down at the table. A reservation that is unknown changes nothing, so that no order is refused for it.
 */
export async function seatReservation(tx: Transaction, id: string, table_id: string): Promise<void> {
  if (!id) return;
  await tx.run(
    "UPDATE reservations SET status = 'seated', table_id = ?, updated_at = ? WHERE id = ? AND status <> 'seated'",
    [table_id, nowIso(), id],
  );
}

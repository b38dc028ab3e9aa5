import { sqliteTime } from '../clock';
import type { Transaction } from '../db';

/**
 * What guests of a table have sent from their phones, and nobody has answered yet, follows their bill. `movedAt` is
 * given where the cloud repeats what a till did: whoever has sat down at the free table since stays there.
 */
export async function moveWaitingGuests(
  tx: Transaction,
  fromTableId: string,
  to: { id: string; name: string },
  movedAt = '',
): Promise<void> {
  const moment = Date.parse(movedAt);
  const until = Number.isNaN(moment) ? '9' : sqliteTime(moment);
  const who = [to.id, to.name, fromTableId, until];
  await tx.run(
    `UPDATE self_orders SET table_id = ?, table_name = ?
      WHERE table_id = ? AND received_at <= ? AND status IN ('pending', 'expired')`,
    who,
  );
  // Whoever answers the call of that table answers them all.
  await tx.run(
    `UPDATE service_calls SET status = 'closed', closed_at = ?
      WHERE table_id = ? AND created_at <= ? AND status = 'open'
        AND EXISTS (SELECT 1 FROM service_calls other WHERE other.table_id = ? AND other.status = 'open')`,
    [sqliteTime(), fromTableId, until, to.id],
  );
  await tx.run(
    `UPDATE service_calls SET table_id = ?, table_name = ?
      WHERE table_id = ? AND created_at <= ? AND status = 'open'`,
    who,
  );
}

import { readSyncConfig } from '../../server/cloud/config';
import type { Driver } from '../../server/db/contract';

/**
 * The schema's triggers copy every change into `sync_outbox`, which only a desktop sends. Here it would grow with each
 * sale and each pull. The trigger is this connection's alone, and a file that a desktop has synced keeps its queue.
 */
export async function discardChangeQueue(db: Driver): Promise<void> {
  if ((await readSyncConfig(db)).ingest_url) return;
  await db.exec(
    `CREATE TEMP TRIGGER IF NOT EXISTS discard_changes BEFORE INSERT ON main.sync_outbox
     BEGIN SELECT RAISE(IGNORE); END`,
  );
  await db.run('DELETE FROM sync_outbox');
}

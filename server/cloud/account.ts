import { queueModifierGroupDoc } from '../catalog/options/documents';
import type { Transaction } from '../db/contract';
import type { SyncConfigRow } from '../db/rows';
import { scheduleMenuRepublish } from '../menu/republish';
import { queueAllAgain } from '../sync/outbox';
import { readSyncConfig, writeSyncConfig } from './config';

/** Saves the account that the rows go to. Another one than before gets them all, and has operations of its own. */
export async function saveAccount(
  tx: Transaction,
  account: Partial<SyncConfigRow> & Pick<SyncConfigRow, 'business_id'>,
): Promise<void> {
  const { business_id } = account;
  const stored = await readSyncConfig(tx);
  const former = stored.queued_for_id || stored.business_id;
  await writeSyncConfig(tx, { ...account, queued_for_id: business_id || former });
  if (!business_id || !former || business_id === former) return;
  await writeSyncConfig(tx, { pull_cursor: 0 });
  await tx.run('DELETE FROM pull_failures');
  await queueAllAgain(tx);
  for (const { id } of await tx.all<{ id: string }>('SELECT id FROM modifier_groups WHERE parent_id IS NULL'))
    await queueModifierGroupDoc(tx, id);
  await scheduleMenuRepublish(tx);
}

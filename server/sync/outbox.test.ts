import { expect, test } from 'vitest';
import { launch, scratchFile } from '../../test/file';
import { inTransaction } from '../db/contract';
import { queueDocument } from './outbox';

test('a newer document takes the place of one that the cloud has not fetched', async () => {
  const queue = await launch(scratchFile(), async db => {
    const version = (number: number) =>
      inTransaction(db, tx => queueDocument(tx, 'menu_snapshots', '1', { version: number }));
    await version(1);
    await db.run('UPDATE sync_outbox SET synced_at = created_at');
    await version(2);
    await version(3);
    await inTransaction(db, tx => queueDocument(tx, 'modifier_groups', '1', null));
    return db.all(
      "SELECT op, payload FROM sync_outbox WHERE entity IN ('menu_snapshots', 'modifier_groups')",
    );
  });
  expect(queue).toEqual([
    { op: 'upsert', payload: '{"version":1}' },
    { op: 'upsert', payload: '{"version":3}' },
    { op: 'delete', payload: '{"id":"1"}' },
  ]);
});

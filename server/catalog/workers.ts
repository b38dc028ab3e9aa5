import type { Worker } from '../backend';
import { type Driver, inTransaction } from '../db/contract';
import { oncePerFile } from '../db/markers';
import { queueAgain } from '../sync/outbox';
import { queueModifierGroupDoc } from './options/documents';

export const catalogWorkers: Worker[] = [
  { when: 'database', start: backfillCatalogDocs, failure: '[Catalog backfill] failed: ' },
];

async function queueRecipes(db: Driver): Promise<void> {
  await queueAgain(db, 'product_compositions');
  await queueAgain(db, 'option_recipes');
}

async function queueOptionGroups(db: Driver): Promise<void> {
  const groups = await db.all<{ id: string }>('SELECT id FROM modifier_groups WHERE parent_id IS NULL');
  for (const { id } of groups) await queueModifierGroupDoc(db, id);
}

/**
 * Recipes and option groups that are older than their documents are sent to the cloud once, and once more,
 * because it did not keep the first ones.
 */
export async function backfillCatalogDocs(db: Driver): Promise<void> {
  const steps = {
    catalog_recipes_v1: () => queueRecipes(db),
    modifier_groups_v1: () => queueOptionGroups(db),
    catalog_docs_v2: async () => {
      await queueRecipes(db);
      await queueOptionGroups(db);
    },
  };
  for (const [key, step] of Object.entries(steps)) await inTransaction(db, () => oncePerFile(db, key, step));
}

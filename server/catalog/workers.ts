import type { Worker } from '../backend';
import { type Driver, inTransaction, type Transaction } from '../db/contract';
import { oncePerFile } from '../db/markers';
import { queueAgain } from '../sync/outbox';
import { queueAllModifierGroupDocs } from './options/documents';

export const catalogWorkers: Worker[] = [
  { when: 'database', start: backfillCatalogDocs, failure: '[Catalog backfill] failed: ' },
];

async function queueRecipes(tx: Transaction): Promise<void> {
  await queueAgain(tx, 'product_compositions');
  await queueAgain(tx, 'option_recipes');
}

/**
 * Recipes and option groups that are older than their documents are sent to the cloud once, and once more,
 * because it did not keep the first ones.
 */
export async function backfillCatalogDocs(db: Driver): Promise<void> {
  const steps = {
    catalog_recipes_v1: queueRecipes,
    modifier_groups_v1: queueAllModifierGroupDocs,
    async catalog_docs_v2(tx: Transaction) {
      await queueRecipes(tx);
      await queueAllModifierGroupDocs(tx);
    },
  };
  for (const [key, step] of Object.entries(steps)) await inTransaction(db, tx => oncePerFile(tx, key, step));
}

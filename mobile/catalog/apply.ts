import { sqliteTime } from '../../server/clock';
import type { Driver } from '../../server/db/contract';
import type { CloudCatalogSnapshot } from '../../shared/snapshot/fields';
import { s, truthy } from '../../shared/snapshot/values';
import * as datasets from './datasets';
import { applyDiningTables } from './diningTables';
import { itemsOf } from './items';
import { replaceLines } from './lines';
import { type Counts, reconcile } from './reconcile';
import type { Run } from './run';
import { applyManagerPin, applySettings } from './settings';
import { savePullState } from './state';

export type CatalogApplyResult = Awaited<ReturnType<typeof applyCatalog>>;

const written = ({ inserted, updated }: Counts) => inserted + updated;
const rowCounts = ({ inserted, updated, deleted }: Counts) => ({ inserted, updated, deleted });

async function applyProducts(run: Run) {
  const counts = await reconcile(run, datasets.products);
  const stopped = itemsOf(run.snapshot, 'products').filter(({ out_of_stock }) => truthy(out_of_stock));
  await savePullState(run.db, { stopped_in_cloud: JSON.stringify(stopped.map(({ id }) => s(id))) });
  return rowCounts(counts);
}

/** Makes the till's tables agree with a snapshot, one after another. Never rejects: failures are in `errors`. */
export async function applyCatalog(db: Driver, snapshot: CloudCatalogSnapshot, askedAt = sqliteTime()) {
  const run: Run = { db, snapshot, askedAt, errors: [] };
  return {
    categories: rowCounts(await reconcile(run, datasets.categories)),
    inventory: rowCounts(await reconcile(run, datasets.inventory)),
    products: await applyProducts(run),
    recipes: await applyRecipes(run),
    settings: await applySettings(run),
    managerPin: await applyManagerPin(run),
    modifiers: await applyOptions(run),
    channels: written(await reconcile(run, datasets.channels)),
    channelPrices: (await replaceLines(run, datasets.channelPrices)).lines,
    ...(await applyDiningTables(run)),
    cashiers: written(await reconcile(run, datasets.cashiers)),
    promotions: written(await reconcile(run, datasets.promotions)),
    settlementAccounts: written(await reconcile(run, datasets.settlementAccounts)),
    paymentMethods: written(await reconcile(run, datasets.paymentMethods)),
    deviceProfiles: written(await reconcile(run, datasets.deviceProfiles)),
    customers: written(await reconcile(run, datasets.customers)),
    errors: run.errors,
  };
}

async function applyRecipes(run: Run) {
  const { parents, lines, purged } = await replaceLines(run, datasets.recipes);
  return { products: parents, lines, purged };
}

async function applyOptions(run: Run) {
  const groups = await reconcile(run, datasets.optionGroups);
  const options = await reconcile(run, datasets.options);
  return {
    groups: written(groups),
    options: written(options),
    links: (await replaceLines(run, datasets.optionLinks)).lines,
    optionRecipes: (await replaceLines(run, datasets.optionRecipes)).lines,
    groupsDeleted: groups.deleted,
    optionsDeleted: options.deleted,
  };
}

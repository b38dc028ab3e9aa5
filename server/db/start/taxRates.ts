import { type TaxAndServicePolicy, taxRateOf } from '../../../shared/money/branchPolicy';
import { installStamps } from '../../sales/stamps';
import { withBranchPolicy } from '../../sales/tax';
import type { Driver, Transaction } from '../contract';

/* Orders used to keep no tax rate: they were all taxed at the shop's. From here on each has its own. */

/** SQLite gives an added column's default to all old orders at once. The file keeps it, so no insert may leave it out. */
export const taxRateColumn = async (db: Driver): Promise<string> =>
  `tax_rate REAL NOT NULL DEFAULT ${await rateOfOldOrders(db)}`;

/**
 * For a file that has the column, with NULL in it. That is no news for the cloud, so the triggers of `orders` are
 * dropped first. The reports' are back at once, with new stamps, and the change capture's after the last fix.
 */
export async function taxRatesOfFile(tx: Transaction): Promise<void> {
  const triggers = await tx.all<{ name: string }>(
    "SELECT name FROM sqlite_master WHERE type = 'trigger' AND tbl_name = 'orders'",
  );
  for (const { name } of triggers) await tx.exec(`DROP TRIGGER ${name}`);
  await taxRatesOfOldOrders(tx);
  await installStamps(tx);
}

/** On the hosted server, where each location may have a rate of its own, once for each business. */
export async function taxRatesOfOldOrders(tx: Transaction): Promise<void> {
  async function here(): Promise<void> {
    await tx.run('UPDATE orders SET tax_rate = ? WHERE tax_rate IS NULL', await rateOfOldOrders(tx));
  }
  await (tx.atEachLocation ? tx.atEachLocation(here) : here());
}

/** An earlier version has noted the shop's rate when it was first changed, and the first ones had none. */
async function rateOfOldOrders(db: Driver): Promise<number> {
  const settings = await db.get<TaxAndServicePolicy & { former_tax_rate?: number | null }>(
    'SELECT * FROM business_settings WHERE id = 1',
  );
  const noted = settings?.former_tax_rate ?? null;
  const then = noted === null ? { ...settings } : { tax_enabled: 1, tax_rate: noted };
  return taxRateOf(await withBranchPolicy(db, then));
}

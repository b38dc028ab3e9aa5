import { applyBranchPolicy, type TaxAndServicePolicy, taxRateOf } from '../../shared/money/branchPolicy';
import type { Driver } from '../db/contract';
import { getSettings } from '../settings/record';

/** Settings as the current branch sees them. Only the hosted server has branches. */
export async function withBranchPolicy<Settings extends TaxAndServicePolicy>(
  db: Driver,
  settings: Settings,
): Promise<Settings> {
  if (!db.branchSettingsOverlay) return settings;
  return applyBranchPolicy(settings, await db.branchSettingsOverlay().catch(() => null));
}

/** The percent at which a sale is taxed now; 0 when tax is off. */
export async function getTaxRate(db: Driver): Promise<number> {
  return taxRateOf(await withBranchPolicy(db, await getSettings(db, ['tax_enabled', 'tax_rate'])));
}

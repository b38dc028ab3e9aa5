import { applyBranchPolicy, type TaxAndServicePolicy, taxRateOf } from '../../shared/money/branchPolicy';
import type { Driver } from '../db/contract';
import { getSettings } from '../settings/record';

/** Settings as the current branch sees them. Only the hosted server has branches. */
export async function withBranchPolicy<Settings extends TaxAndServicePolicy>(
  db: Driver,
  settings: Settings,
): Promise<Settings> {
  if (!db.branchSettingsOverlay) return settings;
  const here = applyBranchPolicy(settings, await db.branchSettingsOverlay().catch(() => null));
  // E-invoices declare the rate also where the till adds no tax. A branch that sells without tax, unlike its business,
  // has none to declare.
  return settings.tax_enabled && !here.tax_enabled ? { ...here, tax_rate: 0 } : here;
}

/** The percent at which a sale is taxed now; 0 when tax is off. */
export async function getTaxRate(db: Driver): Promise<number> {
  return taxRateOf(await withBranchPolicy(db, await getSettings(db, ['tax_enabled', 'tax_rate'])));
}

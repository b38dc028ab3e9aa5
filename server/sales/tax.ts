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

/**
 * The branch's settings with the rate that its e-invoices declare, also where the till adds no tax. A branch that sells
 * without tax, unlike its business, has none to declare.
 */
export async function withDeclaredRate<Settings extends TaxAndServicePolicy>(
  db: Driver,
  settings: Settings,
): Promise<Settings> {
  const here = await withBranchPolicy(db, settings);
  return settings.tax_enabled && !here.tax_enabled ? { ...here, tax_rate: 0 } : here;
}

/** The percent at which a sale is taxed now; 0 when tax is off. */
export async function getTaxRate(db: Driver): Promise<number> {
  return taxRateOf(await withBranchPolicy(db, await getSettings(db, ['tax_enabled', 'tax_rate'])));
}

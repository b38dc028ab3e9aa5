import {
  applyBranchPolicy,
  hasOwnTaxRate,
  type TaxAndServicePolicy,
  taxRateOf,
  taxRateOfOldOrders,
} from '../../shared/money/branchPolicy';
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

const taxSettings = (db: Driver) => getSettings(db, ['tax_enabled', 'tax_rate', 'former_tax_rate']);

/** The percent at which a sale is taxed now; 0 when tax is off. */
export async function getTaxRate(db: Driver): Promise<number> {
  return taxRateOf(await withBranchPolicy(db, await taxSettings(db)));
}

/** For `orderTaxRate`. */
export const getOldOrdersTaxRate = async (db: Driver): Promise<number> =>
  taxRateOfOldOrders(await withBranchPolicy(db, await taxSettings(db)));

/** Whether the tax of orders without a rate of their own follows today's. */
export const oldOrdersFollowToday = async (db: Driver): Promise<boolean> =>
  (await taxSettings(db)).former_tax_rate === null;

type OrderTaxRates = {
  /** Some branch has a rate of its own. */
  perBranch: boolean;
  rateOf(order: { branch_id?: unknown }): number;
};

/** For orders that have stored no rate of their own: each is read at its branch's. */
export async function orderTaxRates(db: Driver): Promise<OrderTaxRates> {
  const settings = await taxSettings(db);
  const base = taxRateOfOldOrders(settings);
  const overrides = await db.branchTaxOverrides?.().catch(() => undefined);
  const rates = new Map<string, number>();
  for (const [branch, override] of overrides ?? []) {
    if (hasOwnTaxRate(override)) rates.set(String(branch), taxRateOf(applyBranchPolicy(settings, override)));
  }
  return {
    perBranch: rates.size > 0,
    rateOf: order => rates.get(String(order.branch_id ?? '')) ?? base,
  };
}

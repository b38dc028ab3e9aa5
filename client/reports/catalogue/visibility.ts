import type { PermissionKey } from '../../../shared/access';
import { FEATURE_CATALOG } from '../../../shared/featureCatalog';
import type { Features } from '../../../shared/features';
import { type ReportFamily, reportFamilies } from './families';
import type { ReportEntry } from './reports';

/** These switches are sold with the web edition; on a shop's own machine they hide nothing. */
const WEB_ONLY_FEATURES = FEATURE_CATALOG.filter(({ surfaces }) => !surfaces.includes('desktop')).map(
  ({ key }) => key,
);

export type Reader = { web: boolean; features: Features; may: (permission: PermissionKey) => boolean };

export function isReportVisible(
  { webOnly, perm, feature }: ReportEntry,
  { web, features, may }: Reader,
): boolean {
  if ((webOnly && !web) || !may(perm)) return false;
  return !feature || features[feature] || (!web && WEB_ONLY_FEATURES.includes(feature));
}

type ListedFamily = ReportFamily & { items: ReportEntry[] };

/** The families that have any of these reports, each with its own. */
export const familiesOf = (reports: ReportEntry[]): ListedFamily[] =>
  reportFamilies
    .map(family => ({ ...family, items: reports.filter(report => report.family === family.id) }))
    .filter(({ items }) => items.length > 0);

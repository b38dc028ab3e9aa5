import type { TaxSummary } from '../../../shared/reports/sales';
import type { Translate } from '../../i18n/language';
import { ltr } from '../../ui/format';

/** What a period's sales were taxed at: more than one percentage after a change. */
export const taxRatesText = ({ rates }: Pick<TaxSummary, 'rates'>): string =>
  ltr(rates.map(rate => `${rate}%`).join(' · '));

/** Orders of older files have stored no rate of their own. */
export const currentRateNote = (
  { rate, current_rate_only }: Pick<TaxSummary, 'rate' | 'current_rate_only'>,
  t: Translate,
): string | false =>
  current_rate_only &&
  t('Orders that were stored without a tax rate are calculated at the current one ({rate}%).', { rate });

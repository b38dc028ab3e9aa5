import type { TaxSummary } from '../../../shared/reports/sales';
import { ltr } from '../../ui/format';

/** What a period's sales were taxed at: more than one percentage after a change. */
export const taxRatesText = ({ rates }: Pick<TaxSummary, 'rates'>): string =>
  ltr(rates.map(rate => `${rate}%`).join(' · '));

import type { PrintProblem } from '../../../shared/kitchen';
import { translate as t } from '../../i18n/language';

export const jobPath = (job: string, action = ''): string =>
  `/api/kitchen-print-jobs/${encodeURIComponent(job)}${action}`;

/** The table that the order is on now, else the one it was on; '' without either. */
export function tableLabelOf(job: Pick<PrintProblem, 'order_table_name' | 'table_name'>): string {
  const name = job.order_table_name || job.table_name;
  return name ? t('Table {name}', { name }) : '';
}

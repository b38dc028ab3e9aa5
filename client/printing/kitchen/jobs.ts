import type { DueJob } from '../../../shared/kitchen';
import { translate as t } from '../../i18n/language';

export const jobPath = (job: string, action = ''): string =>
  `/api/kitchen-print-jobs/${encodeURIComponent(job)}${action}`;

type Addressed = Pick<DueJob, 'order_table_name' | 'table_name'> & Partial<Pick<DueJob, 'order_type'>>;

/** The table that the order is on now, else the one it was on, or whose order it is to take away; '' for none. */
export function tableLabelOf({ order_table_name, table_name, order_type }: Addressed): string {
  if (!order_table_name && (order_type === 'takeaway' || order_type === 'delivery')) return table_name;
  const name = order_table_name || table_name;
  return name ? t('Table {name}', { name }) : '';
}

import type { Shift } from '../../../shared/shiftReports';
import { builtInName } from '../../app/builtInNames';
import type { Translate } from '../../i18n/language';
import { formatDateTime, formatDay, ltr, type Moment, momentOf } from '../../ui/format';

/** Thursday 12 March 2026 */
export const formatLongDay = (value: Moment, lang: 'ar' | 'en'): string =>
  `${formatDay(value, lang)} ${momentOf(value)?.getFullYear() ?? ''}`;

export const formatSpan = (
  of: { opened_at: string; closed_at: string | null },
  format = formatDateTime,
): string => ltr(`${format(of.opened_at)} → ${format(of.closed_at)}`);

/** Shift #2 · Laila */
export const shiftName = (
  { shift_number, cashier_name }: Pick<Shift, 'shift_number' | 'cashier_name'>,
  t: Translate,
): string => `${t('Shift')} ${ltr(`#${shift_number}`)} · ${builtInName(cashier_name, t) || '—'}`;

export const dayStatus = ({ status }: { status: string }, t: Translate): string =>
  status === 'open' ? t('Open|day') : t('Closed|day');

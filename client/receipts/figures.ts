import { r3 } from '../../shared/money/fils';

/** How amounts stand on paper: 1234.500, without grouping, so that a point is always the fils' point. */
export const amount = (value: unknown): string => r3(value).toFixed(3);
export const minus = (value: unknown): string => `\u2212${amount(value)}`;
export const plus = (value: unknown): string => `+${amount(value)}`;

const receiptTime = new Intl.DateTimeFormat('en-US', { dateStyle: 'medium', timeStyle: 'short' });

/** Mar 12, 2026, 2:07 PM; of the given moment, else of now. */
export function receiptDate(date: string | undefined): string {
  const moment = new Date(date || Date.now());
  // The narrow blank before PM is in none of the paper's fonts.
  return receiptTime.format(Number.isNaN(moment.getTime()) ? Date.now() : moment).replace('\u202f', ' ');
}

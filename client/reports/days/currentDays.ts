import type { ListedDay } from '../../../shared/shiftReports';
import { formatDate } from '../../ui/format';

/**
 * Of each branch's latest day, those that make up the business's current one: all that go on, and all that began on the
 * latest date. A branch that has not opened yet is still at the day before, which would be counted twice.
 */
export function currentDays(latestOfEach: ListedDay[]): ListedDay[] {
  const dateOf = (day: ListedDay) => formatDate(day.opened_at);
  const today = latestOfEach.map(dateOf).sort().at(-1);
  return latestOfEach.filter(day => day.status === 'open' || dateOf(day) === today);
}

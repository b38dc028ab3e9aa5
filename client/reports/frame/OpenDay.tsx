import { Link } from 'react-router';
import type { ListedDay } from '../../../shared/shiftReports';
import { useLoad } from '../../app/useLoad';
import { useLang } from '../../i18n/language';
import { formatDay, formatYmd } from '../../ui/format';

/** Past midnight the calendar's day is empty, while the shop's own goes on under the date of the evening before. */
export function OpenDay() {
  const { t, lang } = useLang();
  const [day] = useLoad<ListedDay[]>('/api/days?limit=1', { as: 'staff' }).data ?? [];
  if (day?.status !== 'open' || formatYmd(new Date(day.opened_at)) === formatYmd(new Date())) return null;
  return (
    <Link to="/admin" className="tv-btn my-2 shrink text-center whitespace-normal">
      {t('The business day of {day} is still open: see its sales', { day: formatDay(day.opened_at, lang) })}
    </Link>
  );
}

import { Link } from 'react-router';
import type { ListedDay } from '../../shared/shiftReports';
import { useLoad } from '../app/useLoad';
import { useLang } from '../i18n/language';
import { formatDay, formatYmd } from '../ui/format';

/** The latest business day alone. */
export const LATEST_DAY = '/days?limit=1';

/** Past midnight the calendar's day is empty, while the shop's own goes on under the date of the evening before. */
export function OpenDay() {
  const days = useLoad<ListedDay[]>(`/api${LATEST_DAY}`, { as: 'staff' }).data;
  return <OpenDayLink of={days} to="/admin" />;
}

/** `to` shows the sales of business days. */
export function OpenDayLink({ of: days, to }: { of: ListedDay[] | null | undefined; to: string }) {
  const { t, lang } = useLang();
  const [day] = days ?? [];
  if (day?.status !== 'open' || formatYmd(new Date(day.opened_at)) === formatYmd(new Date())) return null;
  return (
    <Link to={to} className="tv-btn my-2 shrink text-center whitespace-normal">
      {t('The business day of {day} is still open: see its sales', { day: formatDay(day.opened_at, lang) })}
    </Link>
  );
}

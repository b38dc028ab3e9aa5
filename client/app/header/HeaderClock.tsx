import { useTicking } from '../connection/elapsed';
import { useLang } from '../language';

const TIME: Intl.DateTimeFormatOptions = { hour: '2-digit', minute: '2-digit', second: '2-digit' };
const DAY: Intl.DateTimeFormatOptions = { weekday: 'short', month: 'short', day: 'numeric' };

export function HeaderClock() {
  const { lang } = useLang();
  useTicking();
  const now = new Date();
  const locale = lang === 'ar' ? 'ar-u-nu-latn' : 'en-US';
  return (
    <time className="tv-clock flex-none max-lg:hidden">
      <b>{now.toLocaleTimeString(locale, TIME)}</b>
      <span>{now.toLocaleDateString(locale, DAY)}</span>
    </time>
  );
}

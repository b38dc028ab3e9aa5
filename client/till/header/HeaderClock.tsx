import { isClockBehind } from '../../../shared/clockBehind';
import { useNow } from '../../app/reading/useEvery';
import { useLang } from '../../i18n/language';

const formatsOf = (locale: string) => ({
  time: new Intl.DateTimeFormat(locale, { hour: '2-digit', minute: '2-digit', second: '2-digit' }),
  day: new Intl.DateTimeFormat(locale, { weekday: 'short', month: 'short', day: 'numeric' }),
});
const formats = { ar: formatsOf('ar-u-nu-latn'), en: formatsOf('en-US') };

export function HeaderClock() {
  const { lang } = useLang();
  useNow(1000);
  const now = new Date();
  const { time, day } = formats[lang];
  return (
    <time className="tv-clock flex-none max-lg:hidden">
      <b>{time.format(now)}</b>
      <span>
        {day.format(now)}
        {isClockBehind() && ` ${now.getFullYear()}`}
      </span>
    </time>
  );
}

import { useNow } from '../app/reading/useEvery';
import './timer.css';
import { useLang } from '../i18n/language';
import { elapsedLabel, minutesSince, type TimerLimits, timerTone } from './elapsed';

/** How long somebody has been waiting. Without limits it has no colour. */
export function Timer({ since, limits }: { since: string; limits?: TimerLimits }) {
  const { t } = useLang();
  const minutes = minutesSince(since, useNow(5000));
  return (
    <span className={limits && `tv-timer tv-${timerTone(minutes, limits)}`}>{elapsedLabel(minutes, t)}</span>
  );
}

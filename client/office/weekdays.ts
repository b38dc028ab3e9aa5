import { phrase } from '../i18n/language';

/** From Sunday on, for `t(…)`. */
export const WEEKDAYS = [
  phrase('Sunday'),
  phrase('Monday'),
  phrase('Tuesday'),
  phrase('Wednesday'),
  phrase('Thursday'),
  phrase('Friday'),
  phrase('Saturday'),
];

/** `day` counts from Sunday, 0, to Saturday, 6. */
export const shortWeekday = (day: number | string): string => SHORT_WEEKDAYS[Number(day)] ?? String(day);

export const SHORT_WEEKDAYS = [
  phrase('Sun'),
  phrase('Mon'),
  phrase('Tue'),
  phrase('Wed'),
  phrase('Thu'),
  phrase('Fri'),
  phrase('Sat'),
];

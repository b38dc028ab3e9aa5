import type { Translate } from '../../i18n/language';

/** Stored times come with or without a zone; without one they are UTC. */
function parseSyncTime(text: string | null | undefined): number | null {
  if (!text) return null;
  const iso = text.includes('T') ? text : text.replace(' ', 'T');
  const zoned = /(z|[+-]\d\d:?\d\d)$/i.test(iso) ? iso : `${iso}Z`;
  const time = Date.parse(zoned);
  return Number.isNaN(time) ? null : time;
}

export function relativeTimeText(text: string | null | undefined, t: Translate): string {
  const time = parseSyncTime(text);
  if (time === null) return t('never');
  const minutes = Math.floor((Date.now() - time) / 60_000);
  if (minutes < 1) return t('just now');
  if (minutes < 60) return t('since {n} min', { n: minutes });
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? t('since {n} hr', { n: hours }) : t('since {n} day(s)', { n: Math.floor(hours / 24) });
}

/** The time on the shop's wall. */
export type ShopClock = {
  /** YYYY-MM-DD */
  ymd: string;
  /** 0 is Sunday. */
  dow: number;
  /** Minutes after midnight. */
  minutes: number;
};

const DAY = 24 * 60;
const CENTURY = 36_525 * DAY;

/**
 * `minutesAheadOfUtc` are 180 in Amman, the opposite of `tz` elsewhere (`shopTz`). A till whose clock is wrong may be
 * years away. Without them, or with more than a century, the machine's own clock counts.
 */
export function promoLocalClock(now: Date, minutesAheadOfUtc?: number | null): ShopClock {
  const known = typeof minutesAheadOfUtc === 'number' && Math.abs(minutesAheadOfUtc) <= CENTURY;
  const offset = known ? minutesAheadOfUtc : -now.getTimezoneOffset();
  const shop = new Date(now.getTime() + offset * 60_000);
  return {
    ymd: shop.toISOString().slice(0, 10),
    dow: shop.getUTCDay(),
    minutes: shop.getUTCHours() * 60 + shop.getUTCMinutes(),
  };
}

/** "9:30" as minutes after midnight; null for what is no time of day. */
export function promoParseHm(text: string): number | null {
  const [, hours, minutes] = /^(\d{1,2}):(\d{2})$/.exec(String(text ?? '').trim()) ?? [];
  if (hours === undefined) return null;
  const time = Number(hours) * 60 + Number(minutes);
  return time < DAY ? time : null;
}

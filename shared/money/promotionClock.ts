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

/**
 * `tzOffsetMin` are the minutes from UTC to the shop's clock. Without them, or with more than a day, which no
 * place on earth has, the machine's own clock counts.
 */
export function promoLocalClock(now: Date, tzOffsetMin?: number | null): ShopClock {
  const known = typeof tzOffsetMin === 'number' && Math.abs(tzOffsetMin) <= DAY;
  const offset = known ? tzOffsetMin : -now.getTimezoneOffset();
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

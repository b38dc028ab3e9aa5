import { localParts } from '../../shared/days';
import { HOUR_MS, MINUTE_MS } from '../clock';

/** `localParts` for instants that come in order: it is worked out once for each of the shop's hours. */
export function localClock(tz: number | null) {
  let hourBegan = Number.NaN;
  let parts: ReturnType<typeof localParts> = null;
  return (at: number) => {
    if (at >= hourBegan && at < hourBegan + HOUR_MS) return parts;
    const instant = new Date(at);
    const offset = (tz ?? instant.getTimezoneOffset()) * MINUTE_MS;
    hourBegan = Math.floor((at - offset) / HOUR_MS) * HOUR_MS + offset;
    parts = localParts(instant, tz);
    return parts;
  };
}

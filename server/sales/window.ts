import { DAY_MS, nowMs } from '../clock';

/** From `fromISO` up to but not including `toISO`; written like stored times, so that they compare as text. */
export type ReportWindow = { fromISO: string; toISO: string };

/** The period that a report is asked for, by default the last days up to now. */
export function resolveWindow(query: { from?: unknown; to?: unknown }, days = 30): ReportWindow {
  const to = query.to ? new Date(String(query.to)) : new Date(nowMs());
  const from = query.from ? new Date(String(query.from)) : new Date(to.getTime() - days * DAY_MS);
  return { fromISO: from.toISOString(), toISO: to.toISOString() };
}

/** The window of the same length that ends where this one begins. */
export function previousWindow({ fromISO, toISO }: ReportWindow): ReportWindow {
  const from = Date.parse(fromISO);
  return { fromISO: new Date(from - (Date.parse(toISO) - from)).toISOString(), toISO: fromISO };
}

/** Minutes from the shop's clock to UTC, -180 in Amman; null where the server's own clock is the shop's. */
export function tzFromQuery({ tz }: { tz?: unknown }): number | null {
  return typeof tz === 'string' && tz !== '' && Number.isFinite(Number(tz)) ? Number(tz) : null;
}

import { DAY_MS, nowMs } from '../clock';

/** From `fromISO` up to but not including `toISO`; written like stored times, so that they compare as text. */
export type ReportWindow = { fromISO: string; toISO: string };

/** The period that a report is asked for, by default the last days up to now. */
export function resolveWindow(query: { from?: unknown; to?: unknown }, days = 30): ReportWindow {
  const to = query.to ? new Date(String(query.to)) : new Date(nowMs());
  const from = query.from ? new Date(String(query.from)) : new Date(to.getTime() - days * DAY_MS);
  return { fromISO: from.toISOString(), toISO: to.toISOString() };
}

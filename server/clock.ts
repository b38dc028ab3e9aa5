export { DAY_MS, HOUR_MS, MINUTE_MS } from '../shared/durations';

type TimeSource = () => number;

// Held on the process and not in this module: a module that is loaded twice still has one time.
const clockKey = Symbol.for('tavlin.clock');
const holder = globalThis as { [clockKey]?: TimeSource };

/** The time of the shop. Everything that asks for the time asks here, so that tests can set it. */
export const now = (): Date => new Date(nowMs());
export const nowMs = (): number => (holder[clockKey] ?? Date.now)();

/** ISO 8601 UTC with milliseconds, the form in which the application stores times. */
export const nowIso = (): string => now().toISOString();

/** `YYYY-MM-DD HH:MM:SS` in UTC, the form in which the database's own clock writes times. */
export const sqliteTime = (ms = nowMs()): string => new Date(ms).toISOString().slice(0, 19).replace('T', ' ');

/** For tests: puts another time in the clock's place; without one the machine's own time is back. */
export function setClock(source?: TimeSource): void {
  holder[clockKey] = source;
}

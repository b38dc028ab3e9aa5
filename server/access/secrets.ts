import { createHash, randomBytes } from 'node:crypto';
import { HOUR_MS } from '../clock';

/** So long somebody stays signed in: a day's work, and never until the next. */
export const SESSION_MS = 16 * HOUR_MS;
/** Of one person, on all screens together: more than there can be, as only an endless list is to be prevented. */
export const MOST_SESSIONS = 200;

/** What a signed-in device or employee carries. */
export const newToken = (): string => randomBytes(32).toString('hex');

/** The stored form of every PIN and device token. */
export function hashCode(value: unknown): string {
  return createHash('sha256').update(String(value)).digest('hex');
}

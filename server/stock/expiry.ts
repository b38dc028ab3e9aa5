import { now } from '../clock';
import { readText } from '../http/body';

const DAY_MS = 86_400_000;

/** A real calendar day as YYYY-MM-DD. Anything else counts as no date, and keeps no goods from coming in. */
export function normalizeExpiryDate(value: unknown): string | null {
  const text = readText(value);
  if (!/^\d{4}-\d{2}-\d{2}$/.test(text)) return null;
  const date = new Date(`${text}T00:00:00Z`);
  return !Number.isNaN(date.getTime()) && date.toISOString().startsWith(text) ? text : null;
}

/** Days from today to an expiry day by the shop's own clock; below 0 once it is past. */
export function daysLeft(expiryDate: string): number {
  const [year, month, day] = expiryDate.split('-').map(Number);
  const today = now();
  const midnight = new Date(today.getFullYear(), today.getMonth(), today.getDate());
  // Rounded, because a day on which the clocks change is an hour off.
  return Math.round((new Date(year!, month! - 1, day).getTime() - midnight.getTime()) / DAY_MS) || 0;
}

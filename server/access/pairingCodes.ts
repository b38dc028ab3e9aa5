import { randomInt } from 'node:crypto';
import type { PairingCode } from '../../shared/tablets';
import { nowMs } from '../clock';

const LIFE_SECONDS = 5 * 60;
const MOST_AT_ONCE = 5;

/** Each code with the time it ends, oldest first. A restart voids them all. */
const codes = new Map<string, number>();

/** A code that pairs one tablet. */
export function issuePairingCode(): PairingCode {
  for (const [code, end] of codes) if (nowMs() > end) codes.delete(code);
  for (const code of [...codes.keys()].slice(0, Math.max(0, codes.size - MOST_AT_ONCE + 1)))
    codes.delete(code);

  let code: string;
  do code = String(randomInt(1_000_000)).padStart(6, '0');
  while (codes.has(code));
  codes.set(code, nowMs() + LIFE_SECONDS * 1000);
  return { code, expires_in: LIFE_SECONDS };
}

/** Whether the code was live. It is spent, whatever comes of the pairing. */
export function spendPairingCode(code: string): boolean {
  const end = codes.get(code);
  codes.delete(code);
  return end !== undefined && nowMs() <= end;
}

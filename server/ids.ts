import { randomInt } from 'node:crypto';
import { nowMs } from './clock';

/** A new identifier: the milliseconds, then a random number, so that two in one millisecond differ. */
export function genId(): string {
  return `${nowMs()}${randomInt(1_000_000)}`;
}

/** The same for rows written by the thousand: in one millisecond a short random number would repeat itself. */
export const genRowId = (): string => `${nowMs()}${Math.random()}`;

/** Identifiers that a caller makes, so that a repeated request can be recognised. */
export const CALLER_ID = /^[A-Za-z0-9_-]{6,64}$/;

import { randomBytes } from 'node:crypto';
import { nowMs } from '../clock';

let made = 0;

/** Tables are made by the hundred in one millisecond; the counter keeps their ids apart. */
function newId(prefix: string): string {
  made = (made + 1) % 100_000;
  return `${prefix}_${nowMs().toString(36)}${randomBytes(4).toString('hex')}${made}`;
}

export const newTableId = (): string => newId('tbl');
export const newReservationId = (): string => newId('rsv');

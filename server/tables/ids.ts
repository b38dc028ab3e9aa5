import { randomBytes } from 'node:crypto';
import { nowMs } from '../clock';

let made = 0;

/** Tables are made by the hundred in one millisecond; the counter keeps their ids apart. */
export function newTableId(): string {
  made = (made + 1) % 100_000;
  return `tbl_${nowMs().toString(36)}${randomBytes(4).toString('hex')}${made}`;
}

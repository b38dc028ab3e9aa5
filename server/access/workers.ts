import type { Worker } from '../backend';
import { HOUR_MS } from '../clock';
import { sweepKdsTokens, sweepWaiterTokens } from './deviceSessions';
import { loadDeviceModes } from './modes';
import { sweepEmployeeTokens } from './sessions';

export const accessWorkers: Worker[] = [
  { when: 'database', start: loadDeviceModes, failure: '[Waiter mode] failed to load: ' },
  { when: 'database', start: forgetEndedSessions, failure: '[Sessions] failed to sweep: ' },
];

async function forgetEndedSessions(): Promise<void> {
  setInterval(() => {
    sweepWaiterTokens();
    sweepKdsTokens();
    sweepEmployeeTokens().catch(() => {});
  }, HOUR_MS).unref();
  await sweepEmployeeTokens();
}

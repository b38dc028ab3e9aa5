import type { Worker } from '../backend';
import { HOUR_MS } from '../clock';
import { sweepKdsTokens, sweepWaiterTokens } from './deviceSessions';
import { loadDeviceModes } from './modes';
import { sweepEmployeeTokens } from './sessions';
import { initTabletAuth } from './tablets';

export const accessWorkers: Worker[] = [
  { when: 'database', start: initTabletAuth, failure: '[Tablet auth] failed to init: ' },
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

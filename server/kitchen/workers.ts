import { setTimeout as pause } from 'node:timers/promises';
import type { Worker } from '../backend';
import { HOUR_MS, MINUTE_MS } from '../clock';
import type { Driver } from '../db/contract';
import { forgetOldJobs } from './printJobs';

export const kitchenWorkers: Worker[] = [
  { when: 'ready', start: startForgetting, failure: '[Kitchen] old print jobs stay: ' },
];

function startForgetting(db: Driver): void {
  async function run() {
    while (await forgetOldJobs(db)) await pause(1000, undefined, { ref: false });
  }
  const runLater = () => run().catch(error => console.error(`${kitchenWorkers[0]!.failure}${error.message}`));
  setTimeout(runLater, 5 * MINUTE_MS).unref();
  setInterval(runLater, 12 * HOUR_MS).unref();
}

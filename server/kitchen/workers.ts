import type { Worker } from '../backend';
import { HOUR_MS } from '../clock';
import type { Driver } from '../db/contract';
import { forgetOldJobs } from './printJobs';

export const kitchenWorkers: Worker[] = [
  { when: 'ready', start: startForgetting, failure: '[Kitchen] old print jobs stay: ' },
];

/** A counter computer may run for a year, so the start alone is not enough. */
async function startForgetting(db: Driver): Promise<void> {
  const report = (error: Error) => console.error(`${kitchenWorkers[0]!.failure}${error.message}`);
  setInterval(() => forgetOldJobs(db).catch(report), 12 * HOUR_MS).unref();
  await forgetOldJobs(db);
}

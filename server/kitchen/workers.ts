import type { Worker } from '../backend';
import { forgetOldJobs } from './printJobs';

export const kitchenWorkers: Worker[] = [
  { when: 'ready', start: forgetOldJobs, failure: '[Kitchen] old print jobs stay: ' },
];

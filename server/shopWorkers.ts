import { accessWorkers } from './access/workers';
import type { Worker } from './backend';
import { backupWorkers } from './backup/workers';
import { catalogWorkers } from './catalog/workers';
import { stockWorkers } from './stock/workers';

/** What the shop's own server does beside answering. */
export const shopWorkers: Worker[] = [...accessWorkers, ...backupWorkers, ...stockWorkers, ...catalogWorkers];

import type { Worker } from '../backend';
import { MINUTE_MS } from '../clock';
import { DB_BACKEND } from '../db';
import type { Driver } from '../db/contract';
import { getOldOrdersTaxRate } from '../sales/tax';
import { packMissingDays } from './run';

export const reportWorkers: Worker[] = [
  { when: 'ready', start: packAfterTaxChanges, failure: '[Reports] packing failed: ' },
];

/** Packs hold the tax at one rate. The first look, a minute after the start, finds what else is missing. */
function packAfterTaxChanges(db: Driver): void {
  if (DB_BACKEND !== 'sqlite') return;
  let packedAt: number | undefined;
  async function look(): Promise<void> {
    const rate = await getOldOrdersTaxRate(db);
    if (rate === packedAt) return;
    packedAt = rate;
    await packMissingDays();
  }
  const report = (error: Error) => console.error(`[Reports] packing failed: ${error.message}`);
  setInterval(() => look().catch(report), MINUTE_MS).unref();
}

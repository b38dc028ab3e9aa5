import type { JoFotaraResult } from '../../shared/einvoice';
import type { Worker } from '../backend';
import { MINUTE_MS } from '../clock';
import type { Driver } from '../db/contract';
import { IN_THE_BACKGROUND_MS, isUnderWay } from './attempt';
import { fileWaitingCreditNotes } from './creditNotes';
import { waitingSales } from './queries';
import { processOrderInvoice } from './sales';
import { type FilingSettings, filingSettings, isProduction } from './settings';

const SWEEP_INTERVAL_MS = MINUTE_MS;
/** Answers of the service that a sale may take, the one at the till included. After that it is resent by hand. */
const MAX_ATTEMPTS = 6;
const BATCH = 10;

export const eInvoiceWorkers: Worker[] = [
  { when: 'database', start: startJofotaraQueue, failure: '[JoFotara queue] failed to start: ' },
];

function startJofotaraQueue(db: Driver, intervalMs = SWEEP_INTERVAL_MS): NodeJS.Timeout {
  const timer = setInterval(() => sweepInvoices(db), intervalMs).unref();
  void sweepInvoices(db);
  console.log('[JoFotara queue] retry worker started.');
  return timer;
}

let sweeping = false;

const report = (error: unknown) => console.error('[JoFotara queue] sweep error:', (error as Error).message);

/** Sends the oldest waiting sales again, one at a time. Never throws. */
export async function sweepInvoices(db: Driver): Promise<void> {
  if (sweeping) return;
  sweeping = true;
  try {
    const settings = await filingSettings(db);
    if (!settings.jofotara_enabled || !isProduction(settings)) return;
    for (const { id } of await waitingSales(db, MAX_ATTEMPTS, BATCH)) await retry(db, id, settings);
  } catch (error) {
    report(error);
  } finally {
    sweeping = false;
  }
}

/** Another attempt for a sale, and after it for the returns that have waited for its invoice. */
export async function resendSale(db: Driver, id: string, settings: FilingSettings): Promise<JoFotaraResult> {
  const result = await processOrderInvoice(db, id, settings, IN_THE_BACKGROUND_MS);
  if (result.ok) await fileWaitingCreditNotes(db, id, settings);
  return result;
}

const STILL_WAITS = "id = ? AND jofotara_status IN ('pending', 'failed')";

async function retry(db: Driver, id: string, settings: FilingSettings): Promise<void> {
  // The sales before it may have taken minutes.
  if (isUnderWay('orders', id) || !(await db.get(`SELECT id FROM orders WHERE ${STILL_WAITS}`, id))) return;
  try {
    await resendSale(db, id, settings);
  } catch (error) {
    report(error);
    // Without a count it would keep its place among the oldest for good.
    await db.run(
      `UPDATE orders SET jofotara_attempts = COALESCE(jofotara_attempts, 0) + 1, jofotara_error = ?
        WHERE ${STILL_WAITS}`,
      (error as Error).message,
      id,
    );
  }
  await db.run(
    `UPDATE orders SET jofotara_status = 'failed' WHERE ${STILL_WAITS} AND jofotara_attempts >= ?`,
    id,
    MAX_ATTEMPTS,
  );
}

import { randomUUID } from 'node:crypto';
import type { ConnectionTestReply } from '../../shared/einvoice';
import { nowIso, nowMs } from '../clock';
import type { Driver } from '../db/contract';
import { httpError } from '../http/errors';
import { buildInvoiceXml } from './document';
import { filingSettings, hasCredentials, isProduction } from './settings';
import { submitInvoice } from './submit';

const LIMIT_MS = 10_000;

/** Proves the stored credentials. The service has no dry run: in production this files an invoice of one dinar. */
export async function testConnection(db: Driver): Promise<ConnectionTestReply> {
  if (!(await db.get('SELECT id FROM business_settings WHERE id = 1'))) {
    throw httpError(400, 'No business settings found.', undefined, { ok: false });
  }
  const settings = await filingSettings(db);
  if (isProduction(settings) && !hasCredentials(settings)) {
    return { ok: false, error: 'Client-Id and Secret-Key are required for production mode.' };
  }
  // The service refuses placeholders, so the id and the UUID look like a sale's.
  const lines = [{ name: 'Connection test', price: 1, quantity: 1 }];
  const probe = { id: String(nowMs()), total: 1, date: nowIso(), lines };
  const xml = buildInvoiceXml(probe, settings, 'TEST-PROBE', randomUUID());
  const outcome = await submitInvoice(settings, LIMIT_MS, async () => ({ xml, total: probe.total }));
  const mode = settings.jofotara_env || 'test';
  return outcome.ok
    ? { ok: true, mode, mock: Boolean(outcome.mock), uuid: outcome.uuid, error: null }
    : { ok: false, mode, mock: false, uuid: '', error: outcome.error || 'Unknown error' };
}

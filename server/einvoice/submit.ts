import { randomUUID } from 'node:crypto';
import { FILING_CUT_OFF, FILING_TIMED_OUT } from '../../shared/einvoice';
import { parseJson } from '../../shared/json';
import { nowIso } from '../clock';
import { readFields } from '../http/body';
import { type FilingSettings, hasCredentials, isProduction } from './settings';

const ENDPOINT = process.env.JOFOTARA_ENDPOINT || 'https://backend.jofotara.gov.jo/core/invoices/';

export type SubmitOutcome =
  | { ok: true; uuid: string; qr: string; mock?: true }
  /** With a `status` the service has answered; without one it was not reached, or said nothing. */
  | { ok: false; error: string; status?: number };

/** Sends one document and never throws. In test mode nothing leaves the machine. */
export async function submitInvoice(
  xml: string,
  settings: FilingSettings,
  limitMs: number,
  total: number,
): Promise<SubmitOutcome> {
  if (!isProduction(settings)) return testOutcome(total);
  if (!hasCredentials(settings)) return { ok: false, error: 'Missing JoFotara Client-Id / Secret-Key.' };
  const { jofotara_client_id, jofotara_secret_key } = settings;
  // A refusal may quote the request, and so does the error for a key that no header can hold.
  const withoutKey = (text: string) => text.replaceAll(jofotara_secret_key, '•••');
  const signal = AbortSignal.timeout(limitMs);
  try {
    const response = await fetch(ENDPOINT, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        'Client-Id': jofotara_client_id,
        'Secret-Key': jofotara_secret_key,
      },
      body: JSON.stringify({ invoice: base64Of(xml) }),
      // Following one would hand the key to whoever it names, and take that page's 200 for a filing.
      redirect: 'manual',
      signal,
    });
    const body = await response.text();
    if (response.ok) return acceptance(body);
    console.error('JoFotara rejection body:', withoutKey(body).slice(0, 2000));
    const { status } = response;
    return { ok: false, error: withoutKey(reasonIn(body)) || `HTTP ${status}`, status };
  } catch (error) {
    return { ok: false, error: signal.aborted ? FILING_TIMED_OUT : withoutKey(networkFailure(error)) };
  }
}

const base64Of = (text: string) => Buffer.from(text, 'utf8').toString('base64');

function testOutcome(total: number): SubmitOutcome {
  const uuid = randomUUID();
  return {
    ok: true,
    mock: true,
    uuid,
    qr: base64Of(JSON.stringify({ mock: true, uuid, total, ts: nowIso() })),
  };
}

/** The first of them that is there; what is no text, as its JSON. */
function firstText(...values: unknown[]): string {
  const found = values.find(Boolean) ?? '';
  return typeof found === 'string' ? found : JSON.stringify(found);
}

function acceptance(body: string): SubmitOutcome {
  const reply = readFields(parseJson(body));
  return {
    ok: true,
    uuid: firstText(reply.invoice_id, reply.uuid, reply.INV_UUID, reply.invoiceUUID),
    qr: firstText(reply.qrCode, reply.qr, reply.EINV_QR, reply.QR_Code),
  };
}

function reasonIn(body: string): string {
  const parsed = parseJson(body);
  if (parsed === null) return body.trim() && body.slice(0, 500);
  const reply = readFields(parsed);
  const { ERRORS } = readFields(reply.EINV_RESULTS);
  const listed = (Array.isArray(ERRORS) ? ERRORS : []).map(error => {
    const { EINV_MESSAGE, MESSAGE, message } = readFields(error);
    return firstText(EINV_MESSAGE, MESSAGE, message, error);
  });
  return firstText(listed.join(' | '), readFields(reply.error).message, reply.message, reply.errors);
}

/** `fetch` says "fetch failed" to everything; the reason is in its cause. */
function networkFailure(error: unknown): string {
  const { cause, message } = error as Error;
  const { code, message: reason } = (cause ?? {}) as { code?: string; message?: string };
  const wasConnected = code === 'UND_ERR_SOCKET' || (code === 'ECONNRESET' && !reason?.includes('TLS'));
  return wasConnected ? FILING_CUT_OFF : reason || message || 'Network error.';
}

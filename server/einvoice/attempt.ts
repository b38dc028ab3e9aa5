import { randomUUID } from 'node:crypto';
import { FILING_TIMED_OUT, isUnanswered, type JoFotaraResult } from '../../shared/einvoice';
import { numberOf } from '../../shared/money/fils';
import { nowIso } from '../clock';
import { type Driver, inTransaction } from '../db/contract';
import { updateRow } from '../db/row';
import type { OrderRow } from '../db/rows';
import { buildInvoiceXml, type InvoiceRecord } from './document';
import { nextInvoiceNumber } from './numbers';
import type { FilingSettings } from './settings';
import { type SubmitOutcome, submitInvoice } from './submit';

/** A customer at the counter waits for the receipt. */
export const AT_THE_TILL_MS = 5_000;
export const IN_THE_BACKGROUND_MS = 20_000;

/** The columns that a sale and a return both have for their document. */
export type FilingState = Pick<OrderRow, Extract<keyof OrderRow, `jofotara_${string}`>>;

/** One invoice or credit note, by the row that it is about. */
export type Filing = {
  table: 'orders' | 'order_returns';
  id: string;
  /** The sale, whose lock voids, edits and returns take too. */
  orderId: string;
  /** Reads the row as it is now, in a transaction; throws when it must not be filed. */
  read(): Promise<{ state: FilingState; record: InvoiceRecord }>;
};

const underWay = new Set<Filing>();

/** The retries leave a document alone while another attempt waits for its answer. */
export const isUnderWay = (table: Filing['table'], id: string) =>
  [...underWay].some(filing => filing.table === table && filing.id === id);

/** Numbers the document if it has no number yet, sends it, and writes down what came of it. */
export async function attemptFiling(
  db: Driver,
  filing: Filing,
  settings: FilingSettings,
  limitMs: number,
): Promise<JoFotaraResult> {
  const locked = <Result>(work: () => Promise<Result>) =>
    inTransaction(db, async () => {
      await db.seqLock?.(`order:${filing.orderId}`);
      return work();
    });
  underWay.add(filing);
  try {
    const { record, number, uuid, wasUnanswered } = await locked(() => prepare(db, filing));
    const xml = buildInvoiceXml(record, settings, number, uuid);
    const outcome = await submitInvoice(xml, settings, limitMs, record.total);
    return await locked(() => recordOutcome(db, filing, outcome, wasUnanswered));
  } finally {
    underWay.delete(filing);
  }
}

/** What must be on the disk before the document leaves: every later attempt carries the same number and UUID. */
async function prepare(db: Driver, { table, id, read }: Filing) {
  const { state, record } = await read();
  const number = state.jofotara_invoice_number || (await nextInvoiceNumber(db));
  const uuid = state.jofotara_uuid || randomUUID();
  await updateRow(db, table, id, {
    jofotara_invoice_number: number,
    jofotara_uuid: uuid,
    // It counts as unanswered until its answer is written. So nobody voids or edits a sale that the service
    // is just taking, or took in the moment of a power cut.
    ...(state.jofotara_status !== 'sent' && { jofotara_status: 'pending', jofotara_error: FILING_TIMED_OUT }),
  });
  return { record, number, uuid, wasUnanswered: isUnanswered(state.jofotara_error) };
}

async function recordOutcome(
  db: Driver,
  { table, id }: Filing,
  outcome: SubmitOutcome,
  wasUnanswered: boolean,
): Promise<JoFotaraResult> {
  const state = await db.get<FilingState>(`SELECT * FROM ${table} WHERE id = ?`, id);
  if (!state) throw new Error(`The row of e-invoice ${id} is gone.`);
  const changes = changesBy(outcome, state, wasUnanswered);
  if (changes) await updateRow(db, table, id, changes);
  const result = resultOf({ ...state, ...changes });
  return outcome.ok || changes ? result : { ...result, ok: false, jofotara_error: outcome.error };
}

function changesBy(
  outcome: SubmitOutcome,
  state: FilingState,
  wasUnanswered: boolean,
): Partial<FilingState> | undefined {
  const isSent = state.jofotara_status === 'sent';
  const attempts = numberOf(state.jofotara_attempts);
  if (outcome.ok) {
    // Test mode's made-up code must not replace the one that the service gave.
    if (isSent && outcome.mock) return undefined;
    return {
      jofotara_status: 'sent',
      jofotara_uuid: outcome.uuid || state.jofotara_uuid,
      jofotara_qr: outcome.qr || state.jofotara_qr,
      jofotara_submitted_at: nowIso(),
      jofotara_error: '',
      jofotara_attempts: attempts + 1,
    };
  }
  // Meanwhile another attempt got through, or the order was voided.
  if (isSent || state.jofotara_status === 'disabled') return undefined;
  const { status, error } = outcome;
  // A service that is unreachable or out of order tells nothing about the earlier attempt.
  const isRefusal = status !== undefined && status < 500;
  return {
    jofotara_status: 'pending',
    jofotara_error: wasUnanswered && !isRefusal ? FILING_TIMED_OUT : error,
    // An hour without internet must not use up the attempts of that hour's sales.
    jofotara_attempts: status === undefined ? attempts : attempts + 1,
  };
}

export function resultOf(state: FilingState): JoFotaraResult {
  const status = state.jofotara_status;
  return {
    ok: status === 'sent',
    jofotara_status: status === 'sent' || status === 'disabled' ? status : 'pending',
    jofotara_uuid: state.jofotara_uuid ?? '',
    jofotara_qr: state.jofotara_qr ?? '',
    jofotara_invoice_number: state.jofotara_invoice_number ?? '',
    jofotara_error: state.jofotara_error ?? '',
  };
}

import { createHash } from 'node:crypto';
import type { Request } from 'express';
import { HOUR_MS, nowIso, nowMs } from '../clock';
import { type Driver, inTransaction, type Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import { httpError } from './errors';

/**
 * A till that got no reply sends the same action again under the same key. The digest is kept with what the
 * first request wrote, so that money moves once; without a key every request is an action of its own.
 */
export function requestDigest(req: Request): string | null {
  const key = req.get('idempotency-key');
  if (!key) return null;
  const request = JSON.stringify([key, req.baseUrl + req.path, req.body]);
  return createHash('sha256').update(request).digest('hex');
}

/** The row that an equal request wrote before. */
export async function writtenBefore<Row>(
  tx: Transaction,
  table: 'cash_movements' | 'order_returns',
  digest: string | null,
): Promise<Row | undefined> {
  return digest === null ? undefined : tx.get<Row>(`SELECT * FROM ${table} WHERE request_digest = ?`, digest);
}

const ANSWERS_KEPT_MS = 7 * 24 * HOUR_MS;

/** For a write that leaves no row by which its repeat could be known: the repeat gets the first answer. */
export function inTransactionOnce<Answer>(
  db: Driver,
  req: Request,
  work: (tx: Transaction) => Promise<Answer>,
): Promise<Answer> {
  const digest = requestDigest(req);
  return inTransaction(db, async tx => {
    if (digest === null) return work(tx);
    await tx.seqLock(`request:${digest}`);
    const before = await tx.get<{ answer: string }>(
      'SELECT answer FROM answered_requests WHERE id = ?',
      digest,
    );
    if (before) return JSON.parse(before.answer);
    const answer = await work(tx);
    const tooOld = new Date(nowMs() - ANSWERS_KEPT_MS).toISOString();
    await tx.run('DELETE FROM answered_requests WHERE answered_at < ?', tooOld);
    await insertRow(tx, 'answered_requests', {
      id: digest,
      answer: JSON.stringify(answer),
      answered_at: nowIso(),
    });
    return answer;
  });
}

/** Where a caller's own id names money that moves once, with the column that says whose money it is. */
export const OWNER_COLUMN = {
  order_payments: 'order_id',
  customer_transactions: 'customer_id',
  supplier_transactions: 'supplier_id',
  purchase_deliveries: 'po_id',
  purchase_returns: 'supplier_id',
  settlement_transactions: 'settlement_account_id',
  loyalty_ledger: 'customer_id',
} as const;

/**
 * Whether the caller's own id names something that was booked before. When it is somebody else's, "booked
 * already" would lose the new money, so the id is refused.
 */
export async function bookedUnder(
  tx: Transaction,
  table: keyof typeof OWNER_COLUMN,
  id: string,
  owner: string,
): Promise<boolean> {
  if (!id) return false;
  const booked = await tx.get<{ owner: string }>(
    `SELECT ${OWNER_COLUMN[table]} AS owner FROM ${table} WHERE id = ?`,
    id,
  );
  if (booked && booked.owner !== owner) throw httpError(409, 'This id is taken.', 'id_taken');
  return booked !== undefined;
}

import { parseJsonArray } from '../../shared/json';
import type { DueJob, PrintJobStatus, PrintProblem } from '../../shared/kitchen';
import { DAY_MS, MINUTE_MS, nowMs, sqliteTime } from '../clock';
import { type Driver, inTransaction, type Transaction } from '../db';
import { updateRow } from '../db/row';
import type { KitchenPrintJobRow } from '../db/rows';
import { forCallers, httpError } from '../http/errors';

/** Later than this a ticket would only confuse the kitchen; the cashier decides. */
const STALE_AFTER_MS = 15 * MINUTE_MS;
const CLAIM_LOST_AFTER_MS = 90_000;
const RETRY_AFTER_MS = MINUTE_MS;

const ago = (ms: number) => sqliteTime(nowMs() - ms);

/** Hands out the jobs that are due, each to one poller. A poll that finds none opens no transaction. */
export async function claimDueJobs(db: Driver): Promise<DueJob[]> {
  await db.run(
    `UPDATE kitchen_print_jobs SET status = 'stale'
      WHERE status IN ('pending', 'claimed', 'failed') AND created_at < ?`,
    ago(STALE_AFTER_MS),
  );
  if ((await dueJobs(db)).length === 0) return [];
  return inTransaction(db, async tx => {
    await tx.seqLock('kitchen-print-jobs');
    const jobs = await dueJobs(tx);
    const claim = { status: 'claimed', claimed_at: sqliteTime() };
    for (const { id } of jobs) await updateRow(tx, 'kitchen_print_jobs', id, claim);
    return jobs;
  });
}

async function dueJobs(db: Driver): Promise<DueJob[]> {
  const jobs = await db.all<Omit<DueJob, 'items'> & { items: string }>(
    `SELECT j.id, j.order_id, j.created_by, j.table_name, j.items, j.status, j.fail_reason, j.created_at,
            j.claimed_at, j.printed_at, j.kind,
            o.order_seq, o.order_type, o.table_name AS order_table_name, o.waiter_name AS order_waiter_name,
            o.due_at AS order_due_at, c.name AS channel_name, t.zone AS table_zone
       FROM kitchen_print_jobs j
       LEFT JOIN orders o ON o.id = j.order_id
       LEFT JOIN sales_channels c ON c.id = o.sales_channel_id
       LEFT JOIN dining_tables t ON t.id = o.table_id
      WHERE j.status = 'pending' OR (j.status = 'claimed' AND j.claimed_at < ?)
         OR (j.status = 'failed' AND j.printed_at < ?)
      ORDER BY j.created_at, j.id LIMIT 10`,
    ago(CLAIM_LOST_AFTER_MS),
    ago(RETRY_AFTER_MS),
  );
  return jobs.map(job => ({ ...job, items: parseJsonArray(job.items) }));
}

/** What the printing device says stands, also when the job was handed out again meanwhile. */
export const acknowledgeJob = (db: Driver, id: string, printed: boolean, fail_reason: string) =>
  updateRow(db, 'kitchen_print_jobs', id, {
    status: printed ? 'done' : 'failed',
    printed_at: sqliteTime(),
    fail_reason,
  });

export function printProblems(db: Driver): Promise<PrintProblem[]> {
  return db.all<PrintProblem>(
    `SELECT j.id, j.order_id, j.status, j.fail_reason, j.kind, j.created_at, j.printed_at, j.table_name,
            o.order_seq, o.table_name AS order_table_name, o.waiter_name AS order_waiter_name
       FROM kitchen_print_jobs j LEFT JOIN orders o ON o.id = j.order_id
      WHERE j.status IN ('failed', 'stale') AND j.created_at >= ?
      ORDER BY j.created_at DESC, j.id DESC LIMIT 50`,
    ago(DAY_MS),
  );
}

export async function retryJob(tx: Transaction, id: string): Promise<void> {
  await refuseUnless(tx, id, ['failed', 'stale', 'dismissed'], 'Job is not retryable');
  const anew = { created_at: sqliteTime(), claimed_at: null, printed_at: null, fail_reason: '' };
  await updateRow(tx, 'kitchen_print_jobs', id, { status: 'pending', ...anew });
}

/** The cashier has told the kitchen by hand. */
export async function dismissJob(tx: Transaction, id: string): Promise<void> {
  await refuseUnless(tx, id, ['failed', 'stale'], 'Only a failed or stale job can be dismissed');
  await updateRow(tx, 'kitchen_print_jobs', id, { status: 'dismissed' });
}

async function refuseUnless(
  tx: Transaction,
  id: string,
  allowed: PrintJobStatus[],
  refusal: string,
): Promise<void> {
  await tx.seqLock('kitchen-print-jobs');
  const job = await tx.get<Pick<KitchenPrintJobRow, 'status'>>(
    'SELECT status FROM kitchen_print_jobs WHERE id = ?',
    id,
  );
  if (!job) throw httpError(404, forCallers('Job not found'));
  if (!allowed.some(status => status === job.status)) throw httpError(409, refusal, undefined, job);
}

import { placeholders } from '../db/bulk';
import type { Driver, SqlValue, Transaction } from '../db/contract';
import { writeSyncConfig } from './config';
import { recorded } from './exchange';

type Queued = { seq: number };

/** A table whose rows wait to go up, and the setting that tells why the last ones could not. */
export function uploadQueue(
  table: 'sync_outbox' | 'ledger_events',
  lastError: 'last_error' | 'web_push_last_error',
) {
  async function change(tx: Transaction, rows: Queued[], columns: string, values: SqlValue[]): Promise<void> {
    if (rows.length === 0) return;
    await tx.run(`UPDATE ${table} SET ${columns} WHERE seq IN (${placeholders(rows.length)})`, [
      ...values,
      ...rows.map(({ seq }) => seq),
    ]);
  }

  return {
    change,

    /** Without `spend` the rows keep their attempts: they were not to blame. */
    async bumpFailure(tx: Transaction, rows: Queued[], message: string, spend = true): Promise<void> {
      const reason = recorded(message);
      await change(tx, rows, 'attempts = attempts + ?, last_error = ?', [Number(spend), reason]);
      await writeSyncConfig(tx, { [lastError]: reason });
    },

    async count(db: Driver, where: string): Promise<number> {
      return Number((await db.get<{ n: number }>(`SELECT COUNT(*) AS n FROM ${table} WHERE ${where}`))?.n);
    },
  };
}

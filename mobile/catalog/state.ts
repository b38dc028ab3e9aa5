import type { Driver, Transaction } from '../../server/db/contract';
import { updateValues } from '../../server/db/row';
import { ownTable } from '../store/ownTable';

export type PullState = {
  fingerprint: string;
  last_at: string;
  last_error: string;
  stock_fingerprint: string;
  balance_fingerprint: string;
  tables_deferred: string;
  retry_fingerprint: string;
  retry_count: number;
  catalog_etag: string;
  compared_seq: number;
  stopped_in_cloud: string;
};

const ensureState = ownTable(
  'mobile_pull_state',
  `
  id INTEGER PRIMARY KEY CHECK (id = 1)
  fingerprint TEXT NOT NULL DEFAULT '' -- of the catalog that the till holds; empty while one is half applied
  last_at TEXT NOT NULL DEFAULT '' -- SQLite time
  last_error TEXT NOT NULL DEFAULT ''
  stock_fingerprint TEXT NOT NULL DEFAULT ''
  balance_fingerprint TEXT NOT NULL DEFAULT ''
  tables_deferred TEXT NOT NULL DEFAULT '' -- JSON: tables to switch off when their bills close
  retry_fingerprint TEXT NOT NULL DEFAULT '' -- of a catalog with failing rows; equal to fingerprint once given up
  retry_count INTEGER NOT NULL DEFAULT 0
  catalog_etag TEXT NOT NULL DEFAULT '' -- only of a snapshot that was applied whole
  compared_seq INTEGER NOT NULL DEFAULT 0 -- the till's newest envelope when stock and debts were last compared
  stopped_in_cloud TEXT NOT NULL DEFAULT '' -- JSON: products that the cloud had stopped when the till last heard
  `,
);

export async function readPullState(db: Driver): Promise<PullState> {
  await ensureState(db);
  return (await db.get<PullState>('SELECT * FROM mobile_pull_state WHERE id = 1'))!;
}

export async function savePullState(db: Driver, changes: Partial<PullState>): Promise<void> {
  await ensureState(db);
  await updateValues(db, 'mobile_pull_state', 1, changes);
}

/** The next pull compares stock and debts again, also when the cloud's have not moved. */
export const forgetFigures = (db: Driver) => savePullState(db, { compared_seq: -1 });

/** The next pull applies everything. */
export async function forgetCatalog(tx: Transaction): Promise<void> {
  await forgetFigures(tx);
  await savePullState(tx, {
    fingerprint: '',
    catalog_etag: '',
    retry_fingerprint: '',
    retry_count: 0,
    last_error: '',
  });
}

import type { Driver } from './contract';
import { databaseFile } from './file';

export const DB_BACKEND = (process.env.DB_BACKEND || 'sqlite').toLowerCase();

/** The one handle of this process. It is ready when the shop's file is, and fails for good when that fails. */
export const dbPromise: Promise<Driver> = openDatabase();
// Whoever awaits the handle meets its failure; the process goes on answering.
dbPromise.catch(() => {});

/** Runs a long read where it holds up no sale. `read` gets the same contract as everyone, for reading only. */
export async function readSnapshot<T>(read: (db: Driver) => Promise<T>): Promise<T> {
  const db = await dbPromise;
  return db.snapshot ? db.snapshot(read) : read(db);
}

async function openDatabase(): Promise<Driver> {
  if (DB_BACKEND === 'sqlite') {
    const { openShopFile } = await import('./start/open');
    return openShopFile(databaseFile());
  }
  if (DB_BACKEND === 'pg' || DB_BACKEND === 'postgres') {
    const { createPgDriver } = await import('./postgres/driver');
    return createPgDriver();
  }
  throw new Error(`[db] unknown DB_BACKEND='${process.env.DB_BACKEND}' (expected 'sqlite' or 'pg')`);
}

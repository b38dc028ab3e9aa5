import { closeSync, copyFileSync, existsSync, openSync, readSync, statSync } from 'node:fs';
import Database from 'better-sqlite3';
import { removeDatabase, removeSideFiles, writeWhole } from './files';

const NOT_A_BACKUP = 'Selected file is not a valid backup.';

export type StageOrder = { file: string; pendingFile: string };

/** Lays a backup ready for the next start, once it has proved to be a whole shop. */
export function stageFile({ file, pendingFile }: StageOrder): string {
  if (!existsSync(file) || !statSync(file).isFile()) throw new Error('Backup file not found.');
  if (!hasSqliteHeader(file)) throw new Error(NOT_A_BACKUP);
  writeWhole(pendingFile, unfinished => {
    copyFileSync(file, unfinished);
    if (!isWholeShop(unfinished)) throw new Error(NOT_A_BACKUP);
    removeDatabase(pendingFile);
  });
  return pendingFile;
}

function hasSqliteHeader(file: string): boolean {
  const start = Buffer.alloc(15);
  const handle = openSync(file, 'r');
  try {
    readSync(handle, start, 0, start.length, 0);
  } finally {
    closeSync(handle);
  }
  return start.toString('latin1') === 'SQLite format 3';
}

function isWholeShop(file: string): boolean {
  let connection: Database.Database | undefined;
  try {
    connection = new Database(file, { readonly: true });
    const isSound = connection.pragma('quick_check(1)', { simple: true }) === 'ok';
    return isSound && connection.prepare('SELECT id FROM business_settings').get() !== undefined;
  } catch {
    return false;
  } finally {
    connection?.close();
    removeSideFiles(file);
  }
}

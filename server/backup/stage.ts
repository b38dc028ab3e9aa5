import { existsSync, statSync } from 'node:fs';
import Database from 'better-sqlite3';
import { copyDatabase } from './copies';
import { removeDatabase, writeWhole } from './files';

export type StageOrder = { file: string; pendingFile: string };

/** Lays a backup ready for the next start, once it has proved to be a whole shop. */
export function stageFile({ file, pendingFile }: StageOrder): string {
  if (!existsSync(file) || !statSync(file).isFile()) throw new Error('Backup file not found.');
  if (!isWholeShop(file)) throw new Error('Selected file is not a valid backup.');
  writeWhole(pendingFile, unfinished => {
    copyDatabase(file, unfinished);
    removeDatabase(pendingFile);
  });
  return pendingFile;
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
  }
}

import { dirname, join, resolve } from 'node:path';

/** Where the shop's file lies; backups and staged restores lie beside it. */
export const databaseFile = (): string => process.env.DB_PATH || resolve('data', 'pos.db');

export const localBackupDir = (databaseFile: string): string => join(dirname(databaseFile), 'backups');

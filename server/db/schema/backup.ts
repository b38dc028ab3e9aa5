import { type Table, table } from './table';

export const backupTables: Table[] = [
  table(
    'backup_config',
    `
      id INTEGER PRIMARY KEY CHECK (id = 1)
      external_path TEXT NOT NULL DEFAULT ''
      auto_enabled INTEGER NOT NULL DEFAULT 1
      keep_count INTEGER NOT NULL DEFAULT 10
      last_backup_at TEXT NOT NULL DEFAULT ''
      last_error TEXT NOT NULL DEFAULT ''
    `,
  ),
];

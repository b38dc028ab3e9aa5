// npm run rows: writes the row types that fit the schema. With --check it only says whether they are stale.
import { readFileSync, writeFileSync } from 'node:fs';
import Database from 'better-sqlite3';
import { tables } from '../server/db/schema';
import { isFlag } from '../server/db/schema/flags';
import { createTableSql } from '../server/db/schema/table';
import { flagOf } from '../server/http/body';
import { settingsColumns } from '../server/settings/columns';

type ColumnInfo = { name: string; type: string; notnull: 0 | 1; pk: number };

const FILE = new URL('../server/db/rows.ts', import.meta.url);
const HEADER = '// Written by `npm run rows` from server/db/schema. Change the schema, not this file.\n';

const isSwitch = (column: string) =>
  settingsColumns.some(({ name, clean }) => name === column && clean === flagOf);

function rowTypes(): string {
  const database = new Database(':memory:');
  const types = tables.map(table => {
    database.exec(createTableSql(table));
    const columns = database.pragma(`table_info(${table.name})`) as ColumnInfo[];
    const fields = columns.map(column => `  ${column.name}: ${typeOf(column)};\n`);
    return `export type ${rowName(table.name)} = {\n${fields.join('')}};\n`;
  });
  const rows = tables.map(({ name }) => `  ${name}: ${rowName(name)};\n`);
  return [HEADER, ...types, `export type Rows = {\n${rows.join('')}};\n`].join('\n');
}

function typeOf({ name, type, notnull, pk }: ColumnInfo): string {
  const holds =
    isFlag(name) || isSwitch(name) ? '0 | 1' : type === 'INTEGER' || type === 'REAL' ? 'number' : 'string';
  return notnull || pk ? holds : `${holds} | null`;
}

/** `order_payments` becomes `OrderPaymentRow`; a record of settings stays in the plural. */
function rowName(table: string): string {
  const one = table.endsWith('settings')
    ? table
    : table
        .replace(/ies$/, 'y')
        .replace(/(ch|sh|ss|x)es$/, '$1')
        .replace(/([^s])s$/, '$1');
  const words = one.split('_').map(word => word[0]!.toUpperCase() + word.slice(1));
  return `${words.join('')}Row`;
}

const fresh = rowTypes();
if (!process.argv.includes('--check')) {
  writeFileSync(FILE, fresh);
} else if (readFileSync(FILE, 'utf8') !== fresh) {
  console.error('server/db/rows.ts does not fit the schema any more. Run `npm run rows` and commit it.');
  process.exit(1);
}

import type { QueryConfig, QueryResult } from 'pg';
import type { SqlParams, SqlValue } from '../contract';
import { appendReturningId, coerceJsonbParams, toPgPlaceholders, translateToPg } from '../sql-dialect';

/** So many statements are translated and planned once; each takes a little memory on every connection. */
const MOST_PREPARED = 1000;

type Translated = { name?: string; text: string; source: string };
const prepared = { read: new Map<string, Translated>(), run: new Map<string, Translated>() };

export const toPg = (sql: string): string => toPgPlaceholders(translateToPg(sql)).text;

const flattenParams = (params: SqlParams): SqlValue[] =>
  (params.length === 1 && Array.isArray(params[0]) ? params[0] : params) as SqlValue[];

/** A statement of the shop as PostgreSQL is asked it. */
export function queryOf(kind: 'read' | 'run', sql: string, params: SqlParams): QueryConfig {
  const { name, text, source } = translated(kind, sql);
  // SQLite binds NaN as NULL; PostgreSQL would keep it, and every sum over it would be NaN.
  const values = flattenParams(params).map(value => (Number.isNaN(value) ? null : value));
  return { name, text, values: values.includes('') ? coerceJsonbParams(source, values) : values };
}

function translated(kind: 'read' | 'run', sql: string): Translated {
  const kept = prepared[kind];
  const known = kept.get(sql);
  if (known) return known;
  const source = kind === 'run' ? appendReturningId(sql) : sql;
  const statement: Translated = { text: toPg(source), source };
  if (kept.size < MOST_PREPARED) kept.set(sql, Object.assign(statement, { name: `${kind}${kept.size}` }));
  return statement;
}

/** PostgreSQL folds names to lower case, and one column of the shop has a capital in its name. */
export function rowsOf<Row>({ rows, fields }: QueryResult): Row[] {
  if (!fields.some(({ name }) => name === 'lastupdated')) return rows;
  return rows.map(({ lastupdated, ...row }) => ({ ...row, lastUpdated: lastupdated }));
}

/** A broken key or check gets the code that the shop's file gives it. The message still names the index. */
export function mapPgError(error: unknown): unknown {
  const code = (error as { code?: unknown } | undefined)?.code;
  if (typeof code !== 'string' || !code.startsWith('23')) return error;
  return Object.assign(error as Error, { code: 'SQLITE_CONSTRAINT', pgCode: code });
}

/** What only a file needs, and transaction control, which belongs to `transaction` alone. */
export const NOOP_EXEC = /^\s*(?:(?:PRAGMA|VACUUM)\b|(?:BEGIN(?:\s+IMMEDIATE)?|COMMIT|ROLLBACK)\s*;?\s*$)/i;

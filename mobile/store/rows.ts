import type { Driver, SqlValue } from '../../server/db';
import { placeholders } from '../../server/db/bulk';

/** Column names come from our own tables of fields, never from a request or a snapshot. */
export type Values = Record<string, SqlValue>;

export function insertValues(db: Driver, table: string, values: Values) {
  const columns = Object.keys(values);
  return db.run(
    `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${placeholders(columns.length)})`,
    Object.values(values),
  );
}

export function updateValues(db: Driver, table: string, id: SqlValue, values: Values) {
  const columns = Object.keys(values).map(column => `${column} = ?`);
  return db.run(`UPDATE ${table} SET ${columns.join(', ')} WHERE id = ?`, [...Object.values(values), id]);
}

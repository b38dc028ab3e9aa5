import type { Driver, SqlValue } from './contract';

/** A row, or some of its columns, by their names. */
type Values = Record<string, SqlValue>;

export async function insertRow(db: Driver, table: string, values: Values): Promise<void> {
  const columns = Object.keys(values);
  await db.run(
    `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
    Object.values(values),
  );
}

/** Writes the columns that are given. False: there is no row with this id. */
export async function updateRow(db: Driver, table: string, id: string, values: Values): Promise<boolean> {
  const columns = Object.keys(values).map(column => `${column} = ?`);
  const { changes } = await db.run(`UPDATE ${table} SET ${columns.join(', ')} WHERE id = ?`, [
    ...Object.values(values),
    id,
  ]);
  return changes > 0;
}

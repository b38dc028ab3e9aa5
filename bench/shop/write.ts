import type Database from 'better-sqlite3';

export type Row = Record<string, string | number | null>;

/** Inserts rows as fast as SQLite takes them. All rows of a table name the same columns in the same order. */
export function rowWriter(connection: Database.Database) {
  const statements = new Map<string, Database.Statement>();
  return (table: string, row: Row): void => {
    let statement = statements.get(table);
    if (!statement) {
      const columns = Object.keys(row);
      const sql = `INSERT INTO ${table} (${columns}) VALUES (${columns.map(() => '?')})`;
      statement = connection.prepare(sql);
      statements.set(table, statement);
    }
    statement.run(Object.values(row));
  };
}

export type WriteRow = ReturnType<typeof rowWriter>;

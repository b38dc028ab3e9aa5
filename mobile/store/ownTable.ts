import type { Driver } from '../../server/db/contract';
import { createTableSql, table } from '../../server/db/schema/table';

/**
 * A table that only a thin till has. Gives the function that makes it at its first use, and adds the columns that
 * an older file lacks. A table with `CHECK (id = 1)` gets its one row.
 */
export function ownTable(name: string, definition: string): (db: Driver) => Promise<void> {
  const wanted = table(name, definition);
  const prepared = new WeakMap<Driver, Promise<void>>();

  async function prepare(db: Driver): Promise<void> {
    await db.exec(createTableSql(wanted));
    const present = await db.all<{ name: string }>('SELECT name FROM pragma_table_info(?)', name);
    for (const column of wanted.columns) {
      if (present.some(({ name }) => name === column.name)) continue;
      await db.exec(`ALTER TABLE ${name} ADD COLUMN ${column.definition}`);
    }
    if (definition.includes('CHECK (id = 1)')) await db.run(`INSERT OR IGNORE INTO ${name} (id) VALUES (1)`);
  }

  return async db => {
    if (!prepared.has(db)) prepared.set(db, prepare(db));
    try {
      await prepared.get(db);
    } catch (error) {
      prepared.delete(db);
      throw error;
    }
  };
}

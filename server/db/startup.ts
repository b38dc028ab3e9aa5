import type { Driver } from './contract';
import { dataFixes, mealBalancesWithoutTwins } from './fixes';
import { tables } from './schema';
import { createTableSql, type Table } from './schema/table';
import { firstSeeds, lastSeeds } from './seeds';
import { installChangeCapture, queueUncapturedRows } from '../sync/capture';

/**
 * Prepares the shop's file, new or of any earlier version. Every launch runs every step, so each is cheap
 * when there is nothing to do. The order matters: a column exists before an index, a fix or a trigger
 * names it, and the seeds are there before anyone gets the handle.
 */
export async function prepareDatabase(db: Driver): Promise<void> {
  await db.exec(tables.map(createTableSql).join(';\n'));
  await addMissingColumns(db);
  await attempt('meal balances', () => mealBalancesWithoutTwins(db));
  await createIndexes(db);
  for (const [name, fix] of Object.entries(dataFixes)) await attempt(name, () => fix(db));
  await installChangeCapture(db);
  await attempt('sync queue', () => queueUncapturedRows(db));
  await attempt('seeds', () => firstSeeds(db));
  await lastSeeds(db);
}

/** A step that fails leaves the shop able to sell: it is reported, and tried again at the next launch. */
async function attempt(step: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.error(`[migrate] ${step}: ${(error as Error).message}`);
  }
}

async function addMissingColumns(db: Driver): Promise<void> {
  for (const table of tables) {
    const present = new Set(await columnNames(db, table));
    for (const column of table.columns.filter(({ name }) => !present.has(name))) {
      await attempt(`${table.name}.${column.name}`, () =>
        db.exec(`ALTER TABLE ${table.name} ADD COLUMN ${column.definition}`),
      );
    }
  }
}

async function columnNames(db: Driver, table: Table): Promise<string[]> {
  const columns = await db.all<{ name: string }>(`SELECT name FROM pragma_table_info('${table.name}')`);
  return columns.map(column => column.name);
}

async function createIndexes(db: Driver): Promise<void> {
  for (const { name, sql } of tables.flatMap(table => table.indexes)) {
    if (name === 'idx_one_open_order_per_table') await allowOneOpenBillPerTable(db, sql);
    else await attempt(name, () => db.exec(sql));
  }
}

/** An old file may hold two open bills on one table. They stay for the cashier to settle. */
async function allowOneOpenBillPerTable(db: Driver, sql: string): Promise<void> {
  try {
    await db.exec(sql);
  } catch (error) {
    console.error(
      `[migrate] idx_one_open_order_per_table not created — duplicate open orders may already exist: ${(error as Error).message}`,
    );
    const tables = await db.all<{ table_id: string; count: number }>(
      `SELECT table_id, COUNT(*) AS count
         FROM orders
        WHERE table_id IS NOT NULL AND payment_status = 'unpaid' AND status <> 'Cancelled'
        GROUP BY table_id
       HAVING COUNT(*) > 1`,
    );
    for (const { table_id, count } of tables) {
      console.error(
        `[migrate]   table ${table_id}: ${count} open orders — settle/cancel the extras (شاشة الطاولات → الطلبات اليتيمة)`,
      );
    }
  }
}

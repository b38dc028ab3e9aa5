import type { Driver } from '../db/contract';
import type { DiningTableRow, OrderRow } from '../db/rows';
import { isOpenSql } from '../sales/standing';

type OpenTableOrder = Pick<OrderRow, 'id' | 'table_name' | 'sales_channel_id' | 'bill_printed_at'>;

/** The open bill on a table, or none. */
export function getOpenTableOrder(db: Driver, tableId: string): Promise<OpenTableOrder | undefined> {
  return db.get<OpenTableOrder>(
    `SELECT o.id, o.table_name, o.sales_channel_id, o.bill_printed_at FROM orders o
      WHERE o.table_id = ? AND ${isOpenSql('o')}
      ORDER BY o.date DESC LIMIT 1`,
    tableId,
  );
}

export function tableById(db: Driver, id: string): Promise<DiningTableRow | undefined> {
  return db.get<DiningTableRow>('SELECT * FROM dining_tables WHERE id = ?', id);
}

type Named = Pick<DiningTableRow, 'id' | 'name'>;

/**
 * The table on which a printed code lies, also while it is off. A deleted one has its last name, and is the table that
 * bears it by now.
 */
export async function tableOfCode(db: Driver, id: string): Promise<Named | undefined> {
  const table = await tableById(db, id);
  if (table) return table;
  const deleted =
    (await db.get<Named>('SELECT id, name FROM deleted_tables WHERE id = ?', id)) ??
    // An earlier version kept no names.
    (await db.get<Named>(
      `SELECT table_id AS id, table_name AS name FROM orders
        WHERE table_id = ? AND table_name <> '' ORDER BY date DESC LIMIT 1`,
      id,
    ));
  if (!deleted) return undefined;
  const heir = await db.get<Named>(
    'SELECT id, name FROM dining_tables WHERE LOWER(TRIM(name)) = LOWER(TRIM(?))',
    deleted.name,
  );
  return heir ?? deleted;
}

/** The table, when new bills may open on it. */
export function activeTable(db: Driver, id: string): Promise<DiningTableRow | undefined> {
  return db.get<DiningTableRow>('SELECT * FROM dining_tables WHERE id = ? AND active = 1', id);
}

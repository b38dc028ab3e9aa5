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

/**
 * The table on which a printed code lies, also while it is off. A deleted one has its last name, and is the table that
 * bears it by now.
 */
export async function tableOfCode(
  db: Driver,
  id: string,
): Promise<Pick<DiningTableRow, 'id' | 'name'> | undefined> {
  const table = await tableById(db, id);
  if (table) return table;
  return db.get(
    `SELECT COALESCE(t.id, d.id) AS id, d.name
       FROM deleted_tables d LEFT JOIN dining_tables t ON LOWER(TRIM(t.name)) = LOWER(TRIM(d.name))
      WHERE d.id = ?`,
    id,
  );
}

/** The table, when new bills may open on it. */
export function activeTable(db: Driver, id: string): Promise<DiningTableRow | undefined> {
  return db.get<DiningTableRow>('SELECT * FROM dining_tables WHERE id = ? AND active = 1', id);
}

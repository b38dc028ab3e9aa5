import type { Driver } from '../db/contract';
import type { DiningTableRow, OrderRow } from '../db/rows';
import { isOpenSql } from '../sales/standing';

type OpenTableOrder = Pick<OrderRow, 'id' | 'sales_channel_id' | 'bill_printed_at'>;

/** The open bill on a table, or none. */
export function getOpenTableOrder(db: Driver, tableId: string): Promise<OpenTableOrder | undefined> {
  return db.get<OpenTableOrder>(
    `SELECT o.id, o.sales_channel_id, o.bill_printed_at FROM orders o
      WHERE o.table_id = ? AND ${isOpenSql('o')}
      ORDER BY o.date DESC LIMIT 1`,
    tableId,
  );
}

export function tableById(db: Driver, id: string): Promise<DiningTableRow | undefined> {
  return db.get<DiningTableRow>('SELECT * FROM dining_tables WHERE id = ?', id);
}

/** The table, when new bills may open on it. */
export function activeTable(db: Driver, id: string): Promise<DiningTableRow | undefined> {
  return db.get<DiningTableRow>('SELECT * FROM dining_tables WHERE id = ? AND active = 1', id);
}

import type { Driver } from '../db/contract';
import type { DiningTableRow, OrderRow } from '../db/rows';
import { isOpenSql } from '../sales/standing';

type OpenTableOrder = Pick<OrderRow, 'id' | 'total' | 'date' | 'items' | 'sales_channel_id'>;

/** The open bill on a table, or none. */
export function getOpenTableOrder(db: Driver, tableId: string): Promise<OpenTableOrder | undefined> {
  return db.get<OpenTableOrder>(
    `SELECT o.id, o.total, o.date, o.items, o.sales_channel_id FROM orders o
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

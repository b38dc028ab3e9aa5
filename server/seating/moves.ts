import type { Driver, Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import type { TableMoveRow } from '../db/rows';

/** A move of a bill or of one of its lines. The row is also the receipt by which a repeat is known. */
export const recordMove = (tx: Transaction, move: TableMoveRow) => insertRow(tx, 'table_moves', move);

export const recordedMove = (db: Driver, id: string) =>
  db.get<TableMoveRow>('SELECT * FROM table_moves WHERE id = ?', id);

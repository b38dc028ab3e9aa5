import type { OrderRow } from '../db/rows';

/*
 * An order counts as a sale once it is paid or completed, whichever comes first: a credit sale on the day it is rung
 * up, an open table when it is settled. A cancelled one never does; a query leaves those out by itself.
 */

export const isCountedSale = ({ status, payment_status }: Pick<OrderRow, 'status' | 'payment_status'>) =>
  status !== 'Cancelled' && (payment_status === 'paid' || status === 'Completed');

const countedSql = (orders = '') => `(${orders}payment_status = 'paid' OR ${orders}status = 'Completed')`;

/** For a query that names its orders `o`, and for one that gives them no name. */
export const COUNTED_SALE_SQL = countedSql('o.');
export const COUNTED_SALE_BARE_SQL = countedSql();

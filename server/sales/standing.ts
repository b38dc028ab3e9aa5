/*
 * `standingOf` in `shared/orders/standing.ts`, as conditions on orders that a query names, say, `o`.
 */

const isUnpaid = (order: string) => `${order}.payment_status = 'unpaid' AND ${order}.status != 'Cancelled'`;

const hasDebtor = (order: string) => `(
  COALESCE(${order}.payment_method, '') IN ('Credit', 'ChannelCredit')
  OR COALESCE(${order}.settlement_account_id, '') != ''
  OR (${order}.status = 'Completed' AND COALESCE(${order}.table_id, '') = ''))`;

/** A table is occupied while an open bill sits on it; that is stored nowhere else. */
export const isOpenSql = (order: string) => `${isUnpaid(order)} AND NOT ${hasDebtor(order)}`;

export const isOwedSql = (order: string) => `${isUnpaid(order)} AND ${hasDebtor(order)}`;

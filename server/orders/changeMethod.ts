import { billLabel } from '../../shared/orders/payments';
import type { Driver, Transaction } from '../db/contract';
import type { OrderPaymentRow, OrderRow } from '../db/rows';
import { insertPayments } from './payments';

export const paymentsOf = (db: Driver, orderId: string) =>
  db.all<OrderPaymentRow>('SELECT * FROM order_payments WHERE order_id = ? ORDER BY created_at, id', orderId);

type Change = {
  /** An edit made all payments one. */
  newTotal?: number;
  /** Shares of the bill whose method stays. */
  others?: OrderPaymentRow[];
};

/**
 * Files a paid order under the method that took its money after all, and gives the order's columns for it. Each
 * payment stays in the drawer that took it, unless an edit with a new total makes them one.
 */
export async function changeMethod(
  tx: Transaction,
  order: OrderRow,
  method: string,
  { newTotal, others = [] }: Change = {},
): Promise<Partial<OrderRow>> {
  const stored = await paymentsOf(tx, order.id);
  const changed = stored.filter(({ id }) => !others.some(other => other.id === id));
  if (stored.length > 0 && newTotal === undefined) {
    for (const { id } of changed)
      await tx.run('UPDATE order_payments SET method = ? WHERE id = ?', method, id);
  } else {
    await tx.run('DELETE FROM order_payments WHERE order_id = ?', order.id);
    await insertPayments(tx, order, [{ method, amount: newTotal ?? order.total }]);
  }
  const before = [order.payment_method, ...changed.map(payment => payment.method)];
  return {
    payment_method: billLabel(others, [{ method, amount: order.total }]),
    ...tipAfter(order, before, method),
  };
}

/** A tip that came with the bill's money is where that money is. */
export const tipAfter = (
  { tip_amount, tip_method }: Pick<OrderRow, 'tip_amount' | 'tip_method'>,
  paidBy: (string | null)[],
  method: string,
): { tip_method?: string } => (tip_amount > 0 && paidBy.includes(tip_method) ? { tip_method: method } : {});

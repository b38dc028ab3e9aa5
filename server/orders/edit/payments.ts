import { shareOut } from '../../../shared/money/shareOut';
import { describePaymentMethod, type PaymentPart } from '../../../shared/orders/payments';
import type { Driver } from '../../db';
import { updateRow } from '../../db/row';
import type { OrderPaymentRow, OrderRow } from '../../db/rows';
import { insertPayments, loadPaymentMethods } from '../payments';

/** How an edited order is paid: its label, and the parts where that does not say it all. */
export type EditedPayment = { label: string; parts: PaymentPart[] };

/**
 * Books what a paid order took anew for its new total. Under the method that it had it stays paid as it was,
 * split and drawers included; another method takes it whole. What is owed or prepaid took no money.
 */
export async function rebookPayments(
  db: Driver,
  order: OrderRow,
  method: string,
  total: number,
): Promise<EditedPayment> {
  const stored = order.payment_method ?? '';
  if (order.payment_status !== 'paid' || stored === 'subscription') return { label: stored, parts: [] };
  // A plan's sale has no payment row, and no drawer has counted on it.
  if (stored === 'subscription_purchase' && method === stored) return { label: stored, parts: [] };

  const rows = await db.all<OrderPaymentRow>(
    'SELECT * FROM order_payments WHERE order_id = ? ORDER BY created_at, id',
    order.id,
  );
  if (method === stored && rows.length > 0) {
    const parts = await scalePayments(db, rows, total);
    return { label: stored, parts: rows.length > 1 || stored === 'Mixed' ? parts : [] };
  }
  const label = await methodFor(db, method);
  await db.run('DELETE FROM order_payments WHERE order_id = ?', order.id);
  await insertPayments(db, order, [{ method: label, amount: total }]);
  return { label, parts: [] };
}

async function scalePayments(db: Driver, rows: OrderPaymentRow[], total: number): Promise<PaymentPart[]> {
  const amounts = shareOut(
    total,
    rows.map(({ amount }) => amount),
  );
  for (const [n, { id }] of rows.entries())
    await updateRow(db, 'order_payments', id, { amount: amounts[n]! });
  const parts = rows.map(({ method }, n) => ({ method, amount: amounts[n]! }));
  return parts.filter(({ amount }) => amount > 0);
}

async function methodFor(db: Driver, name: string): Promise<string> {
  const method = describePaymentMethod(name, await loadPaymentMethods(db));
  return method && method.kind !== 'receivable' ? method.name : 'Cash';
}

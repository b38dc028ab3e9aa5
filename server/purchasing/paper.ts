import { accountingDate } from '../../shared/days';
import type { Transaction } from '../db/contract';
import { updateRow } from '../db/row';
import { bookedDeliveries, correctExpense } from '../expenses/book';
import type { PaperChange } from './bodies';

/** An order's money is owed and its goods are valued: only the paper's number and date change, on all deliveries. */
export async function correctPaper(tx: Transaction, orderId: string, paper: PaperChange): Promise<void> {
  const { invoice_date, ...number } = paper;
  if (Object.keys(paper).length === 0) return;
  await updateRow(tx, 'purchase_orders', orderId, paper);
  const date = invoice_date && { date: accountingDate(invoice_date) };
  for (const id of (await bookedDeliveries(tx, orderId)).ids)
    await correctExpense(tx, id, { ...number, ...date });
}

import { api } from '../app/api';
import { notifier } from '../app/NotifyProvider';
import { translate as t } from '../i18n/language';
import { billPath, fetchBill, printCancelSlip } from '../till/table/billRequests';

type Cancel = {
  orderId: string;
  reason: string;
  cashierName: string;
  /** Of the manager's approval, when it was asked for beforehand. */
  headers?: Record<string, string>;
  failure: string;
};

/** Cancels an order and tells the kitchen on paper. Answers whether it is cancelled. */
export async function cancelOrder({
  orderId,
  reason,
  cashierName,
  headers,
  failure,
}: Cancel): Promise<boolean> {
  const body = { status: 'Cancelled', cancelled_by: cashierName, cancel_reason: reason };
  const reply = await api.patch(billPath(orderId, '/status'), body, { as: 'staff', headers, failure });
  if (reply.ok) tellKitchen(orderId, cashierName);
  else notifier().notify(reply.error, 'error');
  return reply.ok;
}

/** The lines are read now: a waiter may have added some since the cashier saw the bill. */
async function tellKitchen(orderId: string, cashierName: string): Promise<void> {
  const reply = await fetchBill(orderId);
  if (!reply.ok) {
    return notifier().notify(
      t('The order is cancelled, but no slip was printed. Tell the kitchen yourself.'),
      'warning',
    );
  }
  const { order_seq, items, table_name, customer_name } = reply.data;
  const tableLabel = table_name ? t('Table {name}', { name: table_name }) : (customer_name ?? '');
  await printCancelSlip({ orderId, orderSeq: order_seq, items, cashierName, tableLabel });
}

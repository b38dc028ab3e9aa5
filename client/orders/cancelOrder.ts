import { asShown, type ShownOrder } from '../../shared/orders/asShown';
import type { StatusReply, StatusRequest } from '../../shared/orders/changes';
import { api, type Reply } from '../app/api';
import { notifier } from '../app/NotifyProvider';
import type { ConfirmOptions } from '../app/questions';
import { translate as t } from '../i18n/language';
import { billPath, fetchBill, printCancelSlip } from '../till/table/billRequests';

/** Typed for an order that then was not cancelled, by its id: the next question starts with it. */
const unusedReasons = new Map<string, string>();

/** Asks why; null when nobody wants to cancel any more. */
export const askCancelReason = (orderId: string, message: string, words: ConfirmOptions) =>
  notifier().prompt(message, {
    ...words,
    initial: unusedReasons.get(orderId),
    placeholder: t('Void reason'),
    danger: true,
    required: true,
  });

export function keepUnusedReason(orderId: string, reason: string, { ok }: Reply): void {
  if (ok) unusedReasons.delete(orderId);
  else unusedReasons.set(orderId, reason);
}

type Cancel = {
  order: ShownOrder & { id: string };
  reason: string;
  cashierName: string;
  /** Of the manager's approval, when it was asked for beforehand. */
  headers?: Record<string, string>;
  failure: string;
};

/** Cancels an order as its page shows it, and tells the kitchen on paper. Answers whether it is cancelled. */
export async function cancelOrder({
  order,
  reason,
  cashierName,
  headers,
  failure,
}: Cancel): Promise<boolean> {
  const body: StatusRequest = {
    status: 'Cancelled',
    cancelled_by: cashierName,
    cancel_reason: reason,
    ...asShown(order),
  };
  const reply = await api.patch<StatusReply, StatusRequest>(billPath(order.id, '/status'), body, {
    as: 'staff',
    headers,
    failure,
  });
  keepUnusedReason(order.id, reason, reply);
  if (reply.ok) tellKitchen(order.id, cashierName);
  else notifier().notify(reply.error, 'error');
  return reply.ok;
}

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

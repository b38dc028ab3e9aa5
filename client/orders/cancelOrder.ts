import type { KitchenNews } from '../../shared/kitchen';
import { asShown, type ShownOrder } from '../../shared/orders/asShown';
import type { Bill } from '../../shared/orders/bill';
import type { StatusReply, StatusRequest } from '../../shared/orders/changes';
import { isCancelled } from '../../shared/orders/log';
import { api, type Reply } from '../app/api';
import { mayBeBooked } from '../app/attempts/attempts';
import type { ConfirmOptions } from '../app/notices/questions';
import { notifier } from '../app/notifier';
import { translate as t } from '../i18n/language';
import { billAfterSilence, billPath, fetchBill, printCancelSlip } from '../till/table/billRequests';
import { isPartlyPaid, type SharedBill } from '../till/table/shares/partlyPaid';

/** Typed for an order that then was not cancelled, by its id: the next question starts with it. */
const unusedReasons = new Map<string, string>();

/** Asks why; null when it cannot be cancelled, or nobody wants to any more. */
export async function askCancelReason(
  order: SharedBill & { id: string },
  message: string,
  words: ConfirmOptions,
): Promise<string | null> {
  if (isPartlyPaid(order)) return null;
  return notifier().prompt(message, {
    ...words,
    initial: unusedReasons.get(order.id),
    placeholder: t('Void reason'),
    danger: true,
    required: true,
  });
}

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
  tellKitchenOfCancel(order.id, cashierName, reply);
  if (!reply.ok) notifier().notify(reply.error, 'error');
  return reply.ok;
}

/** Cancelled orders of which the kitchen has its slip, or will. */
const told = new Set<string>();

/** Prints the kitchen's slip for a cancelled order, once; also when the answer to the cancel got lost. */
export async function tellKitchenOfCancel(
  orderId: string,
  cashierName: string,
  reply: Reply<KitchenNews>,
): Promise<void> {
  if ((!reply.ok && !mayBeBooked(reply)) || told.has(orderId)) return;
  const bill = reply.ok ? await readBill(orderId) : await billAfterSilence(orderId);
  if (!bill && reply.ok) {
    return notifier().notify(
      t('The order is cancelled, but no slip was printed. Tell the kitchen yourself.'),
      'warning',
    );
  }
  if (!bill || !isCancelled(bill) || told.has(orderId)) return;
  told.add(orderId);
  const { order_seq, table_name, customer_name } = bill;
  const items = (reply.ok && reply.data?.on_paper) || bill.items;
  const tableLabel = table_name ? t('Table {name}', { name: table_name }) : (customer_name ?? '');
  await printCancelSlip({ orderId, orderSeq: order_seq, items, cashierName, tableLabel });
}

async function readBill(orderId: string): Promise<Bill | undefined> {
  const reply = await fetchBill(orderId);
  return reply.ok ? reply.data : billAfterSilence(orderId);
}

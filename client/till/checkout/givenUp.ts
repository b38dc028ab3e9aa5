import { DAY_MS } from '../../../shared/durations';
import type { Bill } from '../../../shared/orders/bill';
import { isFired } from '../../../shared/orders/courses';
import type { OrderLine } from '../../../shared/orders/lines';
import { normalizeOrderType } from '../../../shared/orders/orderTypes';
import { formatOrderRef } from '../../../shared/orders/reference';
import { quantityOf } from '../../../shared/orders/sentLines';
import { readDeviceJson, writeDeviceJson } from '../../app/device';
import { notifier } from '../../app/NotifyProvider';
import { orderTypeLabels } from '../../app/orderTypeLabels';
import { translate as t } from '../../i18n/language';
import { printInKitchen } from '../../printing/printSale';
import { formatMoney, formatQty, formatShortTime, ltr } from '../../ui/format';
import type { CartView } from '../cart/view';
import { fetchBill } from '../table/billRequests';
import { mealInDoubtFor } from './meals/mealInDoubt';

/*
 * A sale or a round whose answer got lost, and whose cart was emptied or changed then. The server may have booked it all
 * the same: the cashier hears of it as soon as the server can say so, and the kitchen gets its paper. The device remembers
 * it meanwhile, as the server may be away for longer than this page is open.
 */

type GivenUp = {
  /** Under which it was sent: the order's own id, or that of a later round. */
  id: string;
  orderId: string;
  kitchenEnabled: boolean;
  at: number;
};

const KEY = 'tavlin_given_up';
const LOOKS_EVERY = 5000;
/** In milliseconds. So long after a request was given up it may still reach the server. */
const MAY_ARRIVE = 60_000;

function listed(): GivenUp[] {
  const stored = readDeviceJson(KEY);
  return Array.isArray(stored) ? stored : [];
}

/** The till's cart was emptied. */
export function giveUpSale(sold: CartView): void {
  const kitchenEnabled = Boolean(sold.selectedChannel?.print_kitchen_ticket ?? 1);
  giveUp(sold.clientOrderId, null, kitchenEnabled);
  const meal = mealInDoubtFor(sold);
  if (meal?.id) giveUp(`sub_${meal.id}`, null, kitchenEnabled);
}

/** What was sent to a table is changed, and goes as another round. */
export const giveUpRound = ({ clientOrderId, activeTable }: CartView): void =>
  giveUp(clientOrderId, activeTable?.orderId, true);

function giveUp(id: string, orderId: string | null | undefined, kitchenEnabled: boolean): void {
  writeDeviceJson(KEY, [...listed(), { id, orderId: orderId || id, kitchenEnabled, at: Date.now() }]);
  void look();
}

/** Answers whether it was there still: another look, or another window, may have come first. */
function forget({ id }: GivenUp): boolean {
  const before = listed();
  const others = before.filter(other => other.id !== id);
  writeDeviceJson(KEY, others.length > 0 ? others : undefined);
  return others.length < before.length;
}

let timer: ReturnType<typeof setTimeout> | undefined;

async function look(): Promise<void> {
  clearTimeout(timer);
  await Promise.all(listed().map(lookFor));
  clearTimeout(timer);
  if (listed().length > 0) timer = setTimeout(look, LOOKS_EVERY);
}

async function lookFor(sent: GivenUp): Promise<void> {
  const reply = await fetchBill(sent.orderId);
  const bill = reply.ok ? reply.data : undefined;
  const lines = bill?.items.filter(line => (line.round_id || bill.id) === sent.id) ?? [];
  if (bill && lines.length > 0) {
    if (forget(sent) && bill.status !== 'Cancelled') tell(sent, bill, lines);
    return;
  }
  const isAbsent = reply.ok || reply.status === 404;
  if (Date.now() - sent.at > (isAbsent ? MAY_ARRIVE : DAY_MS)) forget(sent);
}

function tell({ id, kitchenEnabled }: GivenUp, bill: Bill, lines: OrderLine[]): void {
  const { table_name, customer_name, waiter_name, order_seq } = bill;
  const no = ltr(`#${formatOrderRef(order_seq, bill.id)}`);
  const tableLabel = table_name ? t('Table {name}', { name: table_name }) : '';
  const isSale = id === bill.id && !table_name;
  const text = isSale
    ? t('Order {no} is registered, though its cart was emptied: {total}', {
        no,
        total: formatMoney(bill.total),
      })
    : t('{where}: what you changed had arrived, and is on the bill', {
        where: tableLabel || t('Order {no}', { no }),
      });
  const dishes = lines.map(line => `${formatQty(quantityOf(line))} × ${line.name}`);
  notifier().notify([text, ...dishes].join('\n'), 'warning', t('Already registered'));

  const type = normalizeOrderType(bill.order_type);
  const dueAt = formatShortTime(bill.due_at);
  void printInKitchen({
    orderId: bill.id,
    orderSeq: order_seq,
    items: lines.filter(isFired),
    kitchenEnabled,
    cashierName: bill.cashier_name ?? '',
    orderTypeLabel: type ? t(orderTypeLabels[type]) : '',
    channelName: bill.sales_channel_name ?? '',
    tableLabel: tableLabel || (customer_name ?? ''),
    waiterLabel: waiter_name && t('Waiter: {name}', { name: waiter_name }),
    dueLabel: dueAt && t('Pickup {time}', { time: dueAt }),
  });
}

void look();

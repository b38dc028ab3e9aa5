import type { Bill } from '../../../shared/orders/bill';
import { isFired } from '../../../shared/orders/courses';
import type { OrderLine } from '../../../shared/orders/lines';
import { normalizeOrderType } from '../../../shared/orders/orderTypes';
import { formatOrderRef } from '../../../shared/orders/reference';
import { arrivedAt, tellArrived, watchGivenUp } from '../../app/attempts/givenUp';
import { orderTypeLabels } from '../../app/shop/orderTypeLabels';
import { translate as t } from '../../i18n/language';
import { printInKitchen } from '../../printing/printSale';
import { formatMoney, formatShortTime, ltr } from '../../ui/format';
import type { ExchangeCredit } from '../cart/exchangeCredit';
import type { CartView } from '../cart/view';
import { fetchBill } from '../table/billRequests';
import { exchangeOf } from './giveBack';
import { mealInDoubtFor } from './meals/mealInDoubt';
import { spentCredit } from './spentCredit';

type OnTill = { kitchenEnabled: boolean; exchangeCredit?: ExchangeCredit | null };

const giveUp = watchGivenUp<OnTill>({
  key: 'tavlin_given_up',
  fetchBill,
  tell({ id, kitchenEnabled, exchangeCredit = null }, bill, lines) {
    const { table_name, order_seq } = bill;
    const no = ltr(`#${formatOrderRef(order_seq, bill.id)}`);
    const total = formatMoney(bill.total);
    const where = table_name ? t('Table {name}', { name: table_name }) : t('Order {no}', { no });
    const text =
      id === bill.id && !table_name
        ? t('Order {no} is registered, though its cart was emptied: {total}', { no, total })
        : arrivedAt(where);
    tellArrived(text, lines);
    const { counts } = exchangeOf({ exchangeCredit, chargeTotal: bill.total }, bill.payment_method);
    if (counts && exchangeCredit) {
      spentCredit.set({ createdAt: exchangeCredit.createdAt, amount: bill.total });
    }
    printForKitchen(bill, lines, kitchenEnabled);
  },
});

/** The till's cart was emptied. */
export function giveUpSale(sold: CartView): void {
  const { selectedChannel, exchangeCredit } = sold;
  const onTill = { kitchenEnabled: Boolean(selectedChannel?.print_kitchen_ticket ?? 1), exchangeCredit };
  giveUp(sold.clientOrderId, null, onTill);
  const meal = mealInDoubtFor(sold);
  if (meal?.id) giveUp(`sub_${meal.id}`, null, onTill);
}

/** What was sent to a table is changed, and goes as another round. */
export const giveUpRound = ({ clientOrderId, activeTable }: CartView): void =>
  giveUp(clientOrderId, activeTable?.orderId, { kitchenEnabled: true });

/** No printer has had it: a till prints for the kitchen when it hears that something is booked. */
function printForKitchen(bill: Bill, lines: OrderLine[], kitchenEnabled: boolean): void {
  const { table_name, customer_name, waiter_name } = bill;
  const type = normalizeOrderType(bill.order_type);
  const dueAt = formatShortTime(bill.due_at);
  void printInKitchen({
    orderId: bill.id,
    orderSeq: bill.order_seq,
    items: lines.filter(isFired),
    kitchenEnabled,
    cashierName: bill.cashier_name ?? '',
    orderTypeLabel: type ? t(orderTypeLabels[type]) : '',
    channelName: bill.sales_channel_name ?? '',
    tableLabel: table_name ? t('Table {name}', { name: table_name }) : (customer_name ?? ''),
    waiterLabel: waiter_name && t('Waiter: {name}', { name: waiter_name }),
    dueLabel: dueAt && t('Pickup {time}', { time: dueAt }),
  });
}

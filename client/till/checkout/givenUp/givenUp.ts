import { TICKET_STALE_AFTER } from '../../../../shared/kitchen';
import { r3 } from '../../../../shared/money/fils';
import type { Bill } from '../../../../shared/orders/bill';
import { isFired } from '../../../../shared/orders/courses';
import type { OrderLine } from '../../../../shared/orders/lines';
import { normalizeOrderType } from '../../../../shared/orders/orderTypes';
import { formatOrderRef } from '../../../../shared/orders/reference';
import { api } from '../../../app/api';
import { arrivedAt, tellArrived, watchGivenUp } from '../../../app/attempts/givenUp';
import { notifier } from '../../../app/notifier';
import { orderTypeLabels } from '../../../app/shop/orderTypeLabels';
import { translate as t } from '../../../i18n/language';
import { printInKitchen } from '../../../printing/printSale';
import { formatMoney, formatShortTime, ltr } from '../../../ui/format';
import type { CartActions } from '../../cart/cart';
import { printsInKitchen } from '../../cart/channels';
import type { ExchangeCredit } from '../../cart/exchangeCredit';
import { cartOnScreen } from '../../cart/useCartGuards';
import type { CartView } from '../../cart/view';
import { billPath, fetchBill } from '../../table/billRequests';
import { exchangeOf } from '../giveBack';
import { forgetMealInDoubt, type Meal, mealInDoubtFor, mealOrderId, sentMeal } from '../meals/mealInDoubt';
import { finishMeal, paidWithMeal } from '../meals/registeredMeal';

type OnTill = { kitchenEnabled: boolean; exchangeCredit?: ExchangeCredit | null };

const { giveUp } = watchGivenUp<OnTill>({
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
    if (counts && exchangeCredit) takeFromCredit(exchangeCredit, bill.total);
    printForKitchen(bill, lines, kitchenEnabled);
  },
});

/** The booked order has used up the credit, or a part of it. */
function takeFromCredit({ createdAt }: ExchangeCredit, spent: number): void {
  const cart = cartOnScreen();
  const credit = cart?.freeze().exchangeCredit;
  if (!cart || credit?.createdAt !== createdAt) return;
  const amount = r3(credit.amount - spent);
  if (amount > 0) cart.setExchangeCredit({ ...credit, amount });
  else cart.clearExchangeCredit();
}

/** The till's cart was emptied. */
export function giveUpSale(sold: CartView): void {
  const { clientOrderId, selectedChannel, exchangeCredit } = sold;
  giveUp(clientOrderId, null, { kitchenEnabled: printsInKitchen(selectedChannel), exchangeCredit });
}

/** What was sent to a table is changed, and goes as another round. */
export const giveUpRound = ({ clientOrderId, activeTable }: CartView): void =>
  giveUp(clientOrderId, activeTable?.orderId, { kitchenEnabled: true });

type UnheardMeal = {
  subscriber: string;
  /** The sale of the cart that the meal was to pay for. */
  saleId: string;
  cashierId?: string;
  kitchenEnabled: boolean;
};

/** A thin till asks its cloud first, and a customer who pays otherwise waits for the answer. */
const fetchMealOrder = (id: string) => api.get<Bill>(billPath(id), { fresh: true, within: 5000 });

/** Whether a meal was taken is also heard by whoever has cleared the cart, taken cash or ended the day meanwhile. */
export const unheardMeals = watchGivenUp<UnheardMeal>({
  key: 'tavlin_unheard_meals',
  fetchBill: fetchMealOrder,
  async tell({ id, at, subscriber: name, saleId, cashierId, kitchenEnabled }, bill, lines) {
    const isWaitedFor = Date.now() - at < TICKET_STALE_AFTER;
    const no = ltr(`#${formatOrderRef(bill.order_seq, bill.id)}`);
    const waiting = endDoubt(id);
    if (waiting) {
      finishMeal(waiting.cart, waiting.meal, { orderId: bill.id, orderSeq: bill.order_seq }, cashierId);
      tellArrived(
        t('Order {no} is registered: a meal was taken from the plan of {name}.', { no, name }),
        lines,
      );
      if (isWaitedFor) printForKitchen(bill, lines, kitchenEnabled);
      return;
    }
    const text = t(
      'Order {no} is registered after all: a meal was taken from the plan of {name}. Void the order if the customer paid otherwise or has left.',
      { no, name },
    );
    tellArrived(text, lines);
    const { ok, data } = await fetchBill(saleId);
    const wasSold = paidWithMeal.has(saleId) || (ok && data.status !== 'Cancelled');
    if (isWaitedFor && !wasSold) printForKitchen(bill, lines, kitchenEnabled);
  },
  // The cashier is told to press again, and does.
  isStillWanted: ({ saleId }) => cartOnScreen()?.freeze().clientOrderId === saleId,
  onAbsent({ id, subscriber: name }) {
    const waiting = endDoubt(id);
    if (!waiting) return;
    waiting.cart.setHeard(waiting.meal.sold, 'meal');
    notifier().notify(t('No meal was taken from the plan of {name}.', { name }), 'info');
  },
});

/**
 * Before money is booked for a cart whose meal is in doubt: whether the plan has paid for it after all. Then the cart has
 * left the till.
 */
export async function isPaidWithMeal(sold: CartView): Promise<boolean> {
  const meal = mealInDoubtFor(sold);
  if (meal) await unheardMeals.lookNow(mealOrderId(meal.id));
  // The look before this one may have heard it first.
  if (!paidWithMeal.has(sold.clientOrderId)) return false;
  notifier().notify(
    t('The plan has paid for this order. Give back any money that you took for it.'),
    'warning',
  );
  return true;
}

/** Gives its cart, if that is on the screen still. */
function endDoubt(id: string): { cart: CartActions; meal: Meal } | undefined {
  const meal = sentMeal.get();
  if (!meal || mealOrderId(meal.id) !== id) return undefined;
  forgetMealInDoubt();
  const cart = cartOnScreen();
  return cart?.freeze().clientOrderId === meal.sold.clientOrderId ? { cart, meal } : undefined;
}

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

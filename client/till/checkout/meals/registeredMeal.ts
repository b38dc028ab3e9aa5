import type { MealCheckoutReply } from '../../../../shared/mealPlans';
import { formatOrderRef } from '../../../../shared/orders/reference';
import { builtInName } from '../../../app/shop/builtInNames';
import { translate as t } from '../../../i18n/language';
import { ltr } from '../../../ui/format';
import type { CartActions } from '../../cart/cart';
import { lastSale } from '../registeredSale';
import type { Meal } from './mealInDoubt';

/** The sales that a meal has paid for. Their carts became no order of their own. */
export const paidWithMeal = new Set<string>();

type Booked = Pick<MealCheckoutReply, 'orderId' | 'orderSeq'>;

/** Its cart leaves the till, which shows what the cashier still has to know. */
export function finishMeal(
  cart: CartActions,
  { sold, label }: Meal,
  { orderId, orderSeq }: Booked,
  cashierId: string | undefined,
): void {
  paidWithMeal.add(sold.clientOrderId);
  cart.nextSale(sold);
  lastSale.set({
    title: t('Order {no}', { no: ltr(`#${formatOrderRef(orderSeq, orderId)}`) }),
    method: [t('Subscription'), builtInName(label, t)].join(' · '),
    total: 0, // the plan has been paid for before
    change: 0,
    giveBack: sold.exchangeCredit,
    cashierId,
  });
}

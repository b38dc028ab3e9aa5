import type {
  ActiveSubscription,
  MealCheckoutReply,
  SubscriberLookupRow,
} from '../../../../shared/mealPlans';
import { attempts } from '../../../app/attempts/pageAttempts';
import { createSubmission } from '../../../app/attempts/submission';
import { keepForNextPage, takeOver } from '../../../app/renewal/renewal';
import { createStore, useStore } from '../../../app/store';
import { translate as t } from '../../../i18n/language';
import { useCart } from '../../cart/useCart';
import type { CartView } from '../../cart/view';

export type Meal = {
  sold: CartView;
  subscriber: SubscriberLookupRow;
  held: ActiveSubscription;
  label: string;
  /** Under which it was sent. */
  id?: string;
};

export const mealOrderId = (callerId = ''): string => `sub_${callerId}`;

const SENT = 'sent-meal';
const left = takeOver<Meal>(SENT);
// Both outlive the dialog, and what is rung up after the attempt.
export const redemption = createSubmission<[], MealCheckoutReply>(attempts.openForm(left?.id));
/** Until it is known what became of it. */
export const sentMeal = createStore(left);
keepForNextPage(SENT, sentMeal.get);

/** The meal that may have been taken for this cart without our knowing. */
export const mealInDoubtFor = ({ clientOrderId }: Pick<CartView, 'clientOrderId'>): Meal | undefined => {
  const meal = sentMeal.get();
  return redemption.state.get().inDoubt && meal?.sold.clientOrderId === clientOrderId ? meal : undefined;
};

export function useMealInDoubt(): Meal | undefined {
  useStore(sentMeal);
  useStore(redemption.state);
  return mealInDoubtFor({ clientOrderId: useCart(cart => cart.clientOrderId) });
}

export const mealDoubtText = ({ subscriber: { name } }: Meal): string =>
  t(
    'It is not known whether a meal was taken from the plan of {name}. Before you take money, choose Subscription again: the meal is taken only once.',
    { name },
  );

/** The next meal is another one, whatever became of this. */
export function forgetMealInDoubt(): void {
  redemption.startAfresh();
  sentMeal.set(undefined);
}

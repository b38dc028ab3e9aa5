import type {
  ActiveSubscription,
  MealCheckoutReply,
  SubscriberLookupRow,
} from '../../../../shared/mealPlans';
import { keepOverRenewal, takeOver } from '../../../app/renewal';
import { createStore, useStore } from '../../../app/store';
import { createSubmission } from '../../../app/submission';
import { useCart } from '../../cart/useCart';
import type { CartView } from '../../cart/view';

export type Meal = {
  sold: CartView;
  subscriber: SubscriberLookupRow;
  held: ActiveSubscription;
  label: string;
};

// Both outlive the dialog, and what is rung up after the attempt.
export const redemption = createSubmission<[], MealCheckoutReply>();
const IN_DOUBT = 'tavlin_meal_in_doubt';
export const unheardMeal = createStore<Meal | undefined>(
  JSON.parse(takeOver(IN_DOUBT) || 'null') ?? undefined,
);
keepOverRenewal(IN_DOUBT, () => JSON.stringify(unheardMeal.get()));

/** The meal that may have been taken for this cart without our knowing. */
export function useMealInDoubt(): Meal | undefined {
  const meal = useStore(unheardMeal);
  const id = useCart(cart => cart.clientOrderId);
  return meal?.sold.clientOrderId === id ? meal : undefined;
}

/** The next meal is another one, whatever became of this. */
export function forgetMealInDoubt(): void {
  redemption.startAfresh();
  unheardMeal.set(undefined);
}

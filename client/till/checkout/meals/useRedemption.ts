import type {
  ActiveSubscription,
  MealCheckoutReply,
  MealCheckoutRequest,
} from '../../../../shared/mealPlans';
import { api, orSaying } from '../../../app/api';
import { newIdempotencyKey } from '../../../app/callerId';
import { notifier } from '../../../app/NotifyProvider';
import { useCashier } from '../../../app/session/CashierProvider';
import { useSubmit } from '../../../app/useSubmit';
import { type Counted, countedInArabic } from '../../../i18n/texts';
import { formatQty } from '../../../ui/format';
import { mustWaitForScan } from '../../cart/comingIn';
import { useCartActions } from '../../cart/useCart';
import type { CartView } from '../../cart/view';
import { printMeal } from './printMeal';

/** Outlives the dialog: whoever closes it after a lost answer and tries again must not spend a second meal. */
let attempt = { of: '', id: '' };

function attemptId(sold: CartView, held: ActiveSubscription, label: string): string {
  const of = JSON.stringify([sold.clientOrderId, held.id, label]);
  if (attempt.of !== of) attempt = { of, id: newIdempotencyKey() };
  return attempt.id;
}

export function useRedemption(onDone: () => void) {
  const { cashier } = useCashier();
  const cart = useCartActions();
  const { submit, busy } = useSubmit((_, body: MealCheckoutRequest) =>
    orSaying(
      'خطأ في الشبكة. لم تتم العملية.',
      api.post<MealCheckoutReply, MealCheckoutRequest>('/api/subscriptions/checkout', body, {
        as: 'cashier',
        failure: 'تعذّر إتمام العملية',
        within: 20_000,
      }),
    ),
  );

  async function redeem(held: ActiveSubscription, label: string) {
    if (mustWaitForScan()) return;
    const sold = cart.freeze();
    const id = attemptId(sold, held, label);
    const reply = await submit({
      active_subscription_id: held.id,
      items: sold.items,
      meal_label: label,
      cashier_id: cashier?.id ?? '',
      cashier_name: cashier?.name ?? '',
      client_redemption_id: `rdm_${id}`,
      client_order_id: `sub_${id}`,
    });
    if (!reply) return;
    if (!reply.ok) return notifier().notify(reply.error, 'error');
    tellOfMeal(reply.data);
    cart.nextSale(sold);
    onDone();
    printMeal({ sold, held, meal: reply.data, cashierName: cashier?.name });
  }

  return { redeem, busy };
}

const MEALS: Counted = ['وجبة واحدة', 'وجبتان', '{n} وجبات', '{n} وجبة'];

function tellOfMeal({
  meal_label,
  subscriber_name,
  remaining,
  duplicate,
  warnings = [],
}: MealCheckoutReply): void {
  const { notify } = notifier();
  const title = duplicate ? 'كانت مسجّلة مسبقاً' : 'تم بنجاح';
  notify(
    `تم خصم ${meal_label} من رصيد ${subscriber_name} — متبقي: ${countedInArabic(remaining, MEALS)}`,
    'success',
    title,
  );
  const shortages = warnings.map(
    ({ name, needed, available, unit }) =>
      `• ${name}: مطلوب ${formatQty(needed)} ${unit ?? ''}، المتبقي ${formatQty(available)} ${unit ?? ''}`,
  );
  if (shortages.length > 0) notify(shortages.join('\n'), 'warning', 'تنبيه: مخزون منخفض');
}

import type { Response } from 'express';
import type { CloudLink } from '../../server/cloud/config';
import { dbPromise } from '../../server/db';
import type { Driver } from '../../server/db/contract';
import { readCallerId, readFields, readList, readText } from '../../server/http/body';
import { httpError } from '../../server/http/errors';
import { areaRouter } from '../../server/http/router';
import { parseJsonArray } from '../../shared/json';
import type {
  MealCheckoutReply,
  MealCheckoutRequest,
  MealClaimReply,
  MealClaimRequest,
  SubscriberLookupRow,
} from '../../shared/mealPlans';
import { numberOf } from '../../shared/money/fils';
import { MEAL_PLAN_METHODS } from '../../shared/money/paymentMethods';
import type { OrderLine } from '../../shared/orders/lines';
import type { SaleRequest } from '../../shared/orders/sale';
import { bookLocally } from '../cloud/bookLocally';
import { cloud, cloudLink } from '../cloud/link';

/* Subscribers and their meals live in the cloud alone. The quota is the cloud's to keep, the order the till's. */

export const mealRoutes = areaRouter();

const unreachable = () =>
  httpError(
    503,
    'تعذّر الوصول إلى سحابة المحل. الدفع بالاشتراك يحتاج إنترنت — لم تتم أي عملية.',
    'cloud_unreachable',
  );

async function linkOf(db: Driver): Promise<CloudLink> {
  const link = await cloudLink(db);
  if (link) return link;
  throw httpError(400, 'هذا الجهاز غير مرتبط بحساب Tavlin Web. الدفع بالاشتراك يحتاج الربط.', 'not_linked');
}

/** The meal may be gone from the plan all the same. The same ids again take no second one. */
const unheard = () =>
  httpError(
    503,
    'لم يصل ردّ سحابة المحل، ولا نعرف إن خُصمت الوجبة. أكّد مرة ثانية: لن تُخصم إلا مرة واحدة.',
    'cloud_unreachable',
  );

const orFail = (what: string, failure: () => Error) => (error: Error) => {
  console.error(`[subs-proxy] ${what} error:`, error.message);
  throw failure();
};

/** What the cloud refuses is refused here too; a proxy's error page is no answer of the cloud's. */
function refusalOf(status: number, body: unknown, noAnswer: () => Error): Error {
  if (typeof body !== 'object' || body === null) return noAnswer();
  const { error, code, ...context } = readFields(body);
  return httpError(status, readText(error), readText(code) || undefined, context);
}

mealRoutes.get('/subscriptions/lookup', async (req, res: Response<SubscriberLookupRow[]>) => {
  const link = await linkOf(await dbPromise);
  const q = readText(req.query.q);
  if (!q) return void res.json([]);
  const path = `/sync/subscriptions/lookup?q=${encodeURIComponent(q)}`;
  const { status, body } = await cloud(link, 'GET', path).catch(orFail('lookup', unreachable));
  if (status !== 200) throw refusalOf(status, body, unreachable);
  res.json(parseJsonArray<SubscriberLookupRow>(body));
});

/** Claim first, then book: the other way round a meal could be had for nothing, as often as one likes. */
mealRoutes.post('/subscriptions/checkout', async (req, res: Response<MealCheckoutReply>) => {
  const { claim, sale } = readCheckout(req.body);
  const link = await linkOf(await dbPromise);
  const redeem = (request: MealClaimRequest) => cloud(link, 'POST', '/sync/subscriptions/redeem', request);
  const { status, body } = await redeem(claim).catch(orFail('checkout', unheard));
  if (status !== 200 || !body) throw refusalOf(status, body, unheard);
  const claimed = readFields<MealClaimReply>(body);
  const remaining = numberOf(claimed.remaining);

  const booked = await bookLocally(sale).catch(({ message }: Error) => {
    console.error('[subs-proxy] quota claimed but booking failed:', message);
    const told = `خُصمت الوجبة من رصيد المشترك لكن تعذّر تسجيل الطلب على هذا الجهاز: ${message}`;
    throw httpError(500, told, 'booked_failed_after_claim', { remaining });
  });
  const { orderId, orderSeq, kitchen_failed } = booked;
  redeem({ ...claim, order_id: orderId }).catch(() => {});
  res.status(201).json({
    success: true,
    orderId,
    orderSeq,
    meal_label: claim.meal_label,
    deductedCount: numberOf(claimed.deductedCount) || 1,
    remaining,
    subscriber_name: readText(claimed.subscriber_name),
    ...(claimed.duplicate === true && { duplicate: true }),
    ...(kitchen_failed && { kitchen_failed }),
    warnings: booked.duplicate ? [] : booked.warnings,
  });
});

function readCheckout(body: unknown): { claim: MealClaimRequest; sale: SaleRequest } {
  const { active_subscription_id, items, ...fields } = readFields<MealCheckoutRequest>(body);
  const meal_label = readText(fields.meal_label);
  const client_redemption_id = readText(fields.client_redemption_id, 64);
  if (!active_subscription_id) throw httpError(400, 'لم يتم تحديد الاشتراك', 'no_subscription');
  if (readList(items).length === 0) throw httpError(400, 'السلة فارغة', 'empty_cart');
  if (!meal_label) throw httpError(400, 'اختر فئة الخصم من الباقة', 'no_meal_label');
  // Without it a second try after a time-out would spend a second meal.
  if (!client_redemption_id)
    throw httpError(400, 'تعذّر إتمام العملية — أعد فتح النافذة.', 'no_redemption_id');
  const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
  return {
    claim: { active_subscription_id: numberOf(active_subscription_id), meal_label, client_redemption_id },
    sale: {
      items: parseJsonArray<OrderLine>(items),
      total: 0,
      payment_method: MEAL_PLAN_METHODS.meal,
      order_type: 'dine_in',
      client_order_id: readCallerId(fields.client_order_id),
      cashier_id: textOf(fields.cashier_id),
      cashier_name: textOf(fields.cashier_name),
    },
  };
}

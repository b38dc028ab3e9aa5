import { type Driver, dbPromise } from '../../server/db';
import { readFields, readList, readText } from '../../server/http/body';
import { httpError } from '../../server/http/errors';
import { untypedRouter } from '../../server/http/router';
import { MEAL_PLAN_METHODS } from '../../shared/money/paymentMethods';
import { bookLocally } from '../cloud/bookLocally';
import { type CloudLink, cloud, cloudLink } from '../cloud/link';

/* Subscribers and their meals live in the cloud alone. The quota is the cloud's to keep, the order the till's. */

export const mealRoutes = untypedRouter();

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

const orUnreachable = (what: string) => (error: Error) => {
  console.error(`[subs-proxy] ${what} error:`, error.message);
  throw unreachable();
};

/** A proxy's error page is no answer of the cloud's. */
const spoke = (body: unknown) => typeof body === 'object' && body !== null;

mealRoutes.get('/subscriptions/lookup', async (req, res) => {
  const link = await linkOf(await dbPromise);
  const q = readText(req.query.q);
  if (!q) return void res.json([]);
  const path = `/sync/subscriptions/lookup?q=${encodeURIComponent(q)}`;
  const { status, body } = await cloud(link, 'GET', path).catch(orUnreachable('lookup'));
  if (status !== 200 && !spoke(body)) throw unreachable();
  res.status(status).json(status === 200 ? readList(body) : body);
});

/** Claim first, then book: the other way round a meal could be had for nothing, as often as one likes. */
mealRoutes.post('/subscriptions/checkout', async (req, res) => {
  const { claim, sale } = readCheckout(req.body);
  const link = await linkOf(await dbPromise);
  const redeem = (more?: object) => cloud(link, 'POST', '/sync/subscriptions/redeem', { ...claim, ...more });
  const { status, body } = await redeem().catch(orUnreachable('checkout'));
  if (!spoke(body)) throw unreachable();
  if (status !== 200) return void res.status(status).json(body);
  const { remaining, subscriber_name, deductedCount, duplicate } = readFields(body);

  const booked = await bookLocally('/orders', sale).catch(({ message }: Error) => {
    console.error('[subs-proxy] quota claimed but booking failed:', message);
    const told = `خُصمت الوجبة من رصيد المشترك لكن تعذّر تسجيل الطلب على هذا الجهاز: ${message}`;
    throw httpError(500, told, 'booked_failed_after_claim', { remaining });
  });
  if (booked.orderId) redeem({ order_id: booked.orderId }).catch(() => {});
  res.status(201).json({
    success: true,
    orderId: booked.orderId,
    orderSeq: booked.orderSeq ?? null,
    meal_label: claim.meal_label,
    deductedCount: deductedCount ?? 1,
    remaining,
    subscriber_name: subscriber_name ?? '',
    ...(duplicate === true && { duplicate }),
    warnings: readList(booked.warnings),
  });
});

function readCheckout(body: unknown) {
  const { active_subscription_id, items, ...fields } = readFields(body);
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
    claim: { active_subscription_id, meal_label, client_redemption_id },
    sale: {
      items,
      total: 0,
      payment_method: MEAL_PLAN_METHODS.meal,
      order_type: 'dine_in',
      client_order_id: readText(fields.client_order_id, 64) || undefined,
      cashier_id: textOf(fields.cashier_id),
      cashier_name: textOf(fields.cashier_name),
    },
  };
}

import { isPlanLine, isPrepaidMeal } from '../../shared/money/paymentMethods';
import type { OrderLine } from '../../shared/orders/lines';
import { allByIds } from '../db/bulk';
import type { Driver } from '../db/contract';
import type { SubscriptionUsageLogRow } from '../db/rows';

const PLAN_NOTE = 'اشتراك مسبق الدفع - ';
/** On the line that sells a plan. The order's customer would go onto the e-invoice. */
export const planNote = (subscriber: string): string => PLAN_NOTE + subscriber;

type Listed = { id: string; payment_method: string | null; items: (OrderLine | null)[] };

/** Names on each order the subscriber whose plan it has sold, or whose meal it was. */
export async function withSubscribers<Order extends Listed>(
  db: Driver,
  orders: Order[],
): Promise<(Order & { subscriber_name?: string })[]> {
  const meals = await allByIds<Pick<SubscriptionUsageLogRow, 'order_id' | 'subscriber_name'>>(
    db,
    orders.filter(isPrepaidMeal).map(({ id }) => id),
    ids => `SELECT order_id, subscriber_name FROM subscription_usage_log WHERE order_id IN (${ids})`,
  );
  const eaters = new Map(meals.map(({ order_id, subscriber_name }) => [order_id, subscriber_name]));
  return orders.map(order => {
    const subscriber_name = eaters.get(order.id) ?? buyerOf(order);
    return subscriber_name ? { ...order, subscriber_name } : order;
  });
}

const buyerOf = ({ items }: Listed): string | undefined =>
  items
    .find(line => line && isPlanLine(line) && line.note?.startsWith(PLAN_NOTE))
    ?.note?.slice(PLAN_NOTE.length);

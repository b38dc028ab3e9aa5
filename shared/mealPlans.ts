import type { StockWarning } from './orders/bill';

/** So many meals of one kind, for the whole time of a subscription. */
export type MealQuota = { meal_label: string; quantity: number };

/** A template: subscriptions keep what it held when they were sold. */
export type MealPlan = {
  id: number;
  name: string;
  price: number;
  duration_days: number;
  notes: string | null;
  meals: (MealQuota & { id: number })[];
};

export type MealBalance = {
  meal_label: string;
  total_quantity: number;
  used_quantity: number;
  remaining: number;
};

export type ActiveSubscription = {
  id: number;
  plan_id: number;
  /** Null once the plan is deleted; its meals were paid for and stay. */
  plan_name: string | null;
  plan_price: number | null;
  start_date: string;
  /** The last day on which it serves a meal. */
  end_date: string;
  expired: boolean;
  balances: MealBalance[];
};

export type SubscriberLookupRow = {
  id: number;
  name: string;
  phone: string;
  active_subscription: ActiveSubscription | null;
};

export type Subscriber = SubscriberLookupRow & { notes: string | null };

export type MealRedemption = {
  id: number;
  meal_label: string;
  quantity_deducted: number;
  order_id: string | null;
  used_at: string | null;
};

/** `POST /api/subscriptions/assign` */
export type AssignReply = {
  success: true;
  id: number;
  start_date: string;
  end_date: string;
  order_id: string;
  price: number;
  duplicate?: true;
};

/** `POST /api/subscriptions/checkout` */
export type MealCheckoutReply = {
  success: true;
  orderId: string;
  orderSeq: number | null;
  meal_label: string;
  deductedCount: number;
  remaining: number;
  subscriber_name: string;
  duplicate?: true;
  warnings: StockWarning[];
};

/** `GET /api/subscriptions/summary` */
export type MealPlanSummary = {
  activeSubscribers: number;
  mealsToday: number;
  expiringSoon: { name: string; end_date: string; days_remaining: number }[];
};

/** One quota for each label, in the order in which the labels first occur. */
export function mergeQuotas(quotas: MealQuota[]): MealQuota[] {
  const sums = new Map<string, number>();
  for (const { meal_label, quantity } of quotas) sums.set(meal_label, (sums.get(meal_label) ?? 0) + quantity);
  return [...sums].map(([meal_label, quantity]) => ({ meal_label, quantity }));
}

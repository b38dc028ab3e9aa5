import { type Driver, inTransaction } from '../server/db/contract';
import { localToday } from '../server/localDays';
import { assignPlan } from '../server/mealplans/assign';
import { addPlan } from '../server/mealplans/plans';
import { addSubscriber } from '../server/mealplans/subscribers';
import { claimQuota } from '../server/subscriptions/claim';
import { addDaysYmd } from '../shared/days';

const SUBSCRIBERS = [
  { name: 'لينا حداد', phone: '0795550171', daysAgo: 4, eaten: 3 },
  { name: 'عمر الخطيب', phone: '0785550172', daysAgo: 26, eaten: 18 },
  { name: 'سارة النجار', phone: '0775550173', daysAgo: 40, eaten: 20 },
];

/** A plan with a new subscriber, one who is nearly through, and one whose time is over. */
export function writeMealPlans(db: Driver): Promise<void> {
  return inTransaction(db, async tx => {
    if (await tx.get('SELECT id FROM subscription_plans LIMIT 1')) return;
    const meals = [
      { meal_label: 'مشروبات ساخنة', quantity: 20 },
      { meal_label: 'حلويات', quantity: 4 },
    ];
    const planId = await addPlan(tx, { name: 'قهوة الشهر', price: 38, duration_days: 30, notes: '', meals });
    for (const { name, phone, daysAgo, eaten } of SUBSCRIBERS) {
      const subscriberId = await addSubscriber(tx, { name, phone, notes: '' });
      const start = addDaysYmd(localToday(), -daysAgo);
      const { id, end_date } = await assignPlan(tx, { subscriberId, planId, start, callerId: '' }, {});
      if (end_date >= localToday())
        await claimQuota(tx, { subscriptionId: id, label: meals[0]!.meal_label, quantity: eaten });
    }
  });
}

import { groupedBy } from '../../shared/groupedBy';
import type { MealPlan, MealQuota } from '../../shared/mealPlans';
import type { Driver, Transaction } from '../db/contract';
import { insertRow, insertValues, updateRow } from '../db/row';
import type { PlanMealItemRow, SubscriptionPlanRow } from '../db/rows';
import { httpError } from '../http/errors';
import type { PlanDetails } from './bodies';

export async function listPlans(db: Driver): Promise<MealPlan[]> {
  const plans = await db.all<SubscriptionPlanRow>(
    `SELECT id, name, price, duration_days, notes, created_at FROM subscription_plans
      ORDER BY created_at DESC, id DESC`,
  );
  const items = await db.all<PlanMealItemRow>(
    'SELECT id, plan_id, meal_label, quantity FROM plan_meal_items ORDER BY id',
  );
  const mealsOf = groupedBy(items, item => item.plan_id);
  return plans.map(plan => ({
    ...plan,
    meals: (mealsOf.get(plan.id) ?? []).map(({ id, meal_label, quantity }) => ({ id, meal_label, quantity })),
  }));
}

export async function planById(db: Driver, id: number): Promise<MealPlan> {
  const plan = (await listPlans(db)).find(other => other.id === id);
  if (!plan) throw httpError(404, 'الباقة غير موجودة');
  return plan;
}

export async function addPlan(tx: Transaction, { meals, ...plan }: PlanDetails): Promise<number> {
  const { lastID } = await insertValues(tx, 'subscription_plans', plan);
  await writeMeals(tx, lastID, meals);
  return lastID;
}

export async function editPlan(tx: Transaction, id: number, { meals, ...plan }: PlanDetails): Promise<void> {
  if (!(await updateRow(tx, 'subscription_plans', id, plan))) throw httpError(404, 'الباقة غير موجودة');
  await writeMeals(tx, id, meals);
}

export async function deletePlan(tx: Transaction, id: number): Promise<void> {
  await writeMeals(tx, id, []);
  await tx.run('DELETE FROM subscription_plans WHERE id = ?', id);
}

async function writeMeals(tx: Transaction, plan_id: number, meals: MealQuota[]): Promise<void> {
  await tx.run('DELETE FROM plan_meal_items WHERE plan_id = ?', plan_id);
  for (const meal of meals) await insertRow(tx, 'plan_meal_items', { plan_id, ...meal });
}

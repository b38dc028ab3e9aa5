import { parseJson } from '../../shared/json';
import { nowIso } from '../clock';
import type { Driver, Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import type { OrderRow } from '../db/rows';

/** What was sent for a cart, and under which ids. */
export type CartMeal = {
  orderId: string;
  redemptionId: string;
  /** A digest of the plan, its meal and the dishes. */
  content: string;
  /** In milliseconds by the page's clock; 0 where nobody knows any more. */
  sentAt: number;
};

/** The till has paid for the cart with another meal since, and this one only arrives now. */
export const isOvertaken = ({ sentAt }: Pick<CartMeal, 'sentAt'>, other?: CartMeal): boolean =>
  other !== undefined && other.sentAt > sentAt;

const idOf = (cartId: string) => `cart ${cartId}`;

/** The meal that has paid for this cart, unless it was voided. A page that a power cut has ended may not know of it. */
export async function mealOfCart(db: Driver, cartId: string): Promise<CartMeal | undefined> {
  if (!cartId) return undefined;
  const noted = await db.get<{ answer: string }>(
    'SELECT answer FROM answered_requests WHERE id = ?',
    idOf(cartId),
  );
  if (!noted) return undefined;
  const meal = parseJson(noted.answer) as CartMeal;
  const order = await db.get<Pick<OrderRow, 'status'>>(
    'SELECT status FROM orders WHERE id = ?',
    meal.orderId,
  );
  return order && order.status !== 'Cancelled' ? meal : undefined;
}

export async function noteMealOfCart(tx: Transaction, cartId: string, meal: CartMeal): Promise<void> {
  if (!cartId || !meal.redemptionId) return;
  await tx.run('DELETE FROM answered_requests WHERE id = ?', idOf(cartId));
  const answer = JSON.stringify(meal);
  await insertRow(tx, 'answered_requests', { id: idOf(cartId), answer, answered_at: nowIso() });
}

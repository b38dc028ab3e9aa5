import { linesSum } from '../../../shared/money/charges';
import type { Driver } from '../../db/contract';
import type { OrderRow } from '../../db/rows';
import { httpError } from '../../http/errors';
import { getSettings } from '../../settings/record';
import type { Caller } from '../caller';
import { storedLines } from '../change';

type Discounted = Pick<OrderRow, 'items' | 'discount_total'>;

/** What is taken off a bill by hand, once it is settled with this discount on top. */
export const discountWhenSettled = (order: Discounted, discount: number) => ({
  discountTotal: order.discount_total + discount,
  subtotal: linesSum(storedLines(order)).gross,
});

/** Asked outside the transaction. Gives the percent up to which the settle may go, whatever the bill is by then. */
export async function settleCeiling(
  db: Driver,
  { ceilingOf }: Caller,
  orderId: string,
  discount: number,
): Promise<number> {
  if (!(discount > 0)) return 100;
  const order = await db.get<Discounted>('SELECT items, discount_total FROM orders WHERE id = ?', orderId);
  if (!order) throw httpError(404, 'Order not found.', 'order_not_found');
  const { max_discount_percent: discountCap } = await getSettings(db, ['max_discount_percent']);
  return ceilingOf({ ...discountWhenSettled(order, discount), discountCap });
}

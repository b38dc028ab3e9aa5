import type { Request } from 'express';
import { linesSum } from '../../../shared/money/charges';
import type { Driver } from '../../db';
import type { OrderRow } from '../../db/rows';
import { httpError } from '../../http/errors';
import { getSettings } from '../../settings/record';
import { isSyncReplay } from '../../shifts/scope';
import { storedLines } from '../change';
import { enforceDiscountCeiling } from '../discountCeiling';

/** Asked outside the transaction. A round that comes in between only makes the discount a smaller part. */
export async function enforceSettleCeiling(
  db: Driver,
  req: Request,
  orderId: string,
  discount: number,
): Promise<void> {
  if (!(discount > 0) || isSyncReplay(req)) return;
  const order = await db.get<Pick<OrderRow, 'items' | 'discount_total'>>(
    'SELECT items, discount_total FROM orders WHERE id = ?',
    orderId,
  );
  if (!order) throw httpError(404, 'Order not found.', 'order_not_found');
  const { max_discount_percent } = await getSettings(db, ['max_discount_percent']);
  await enforceDiscountCeiling(req, {
    discountTotal: order.discount_total + discount,
    subtotal: linesSum(storedLines(order)).gross,
    discountCap: max_discount_percent,
  });
}

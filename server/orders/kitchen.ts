import { parseJsonArray } from '../../shared/json';
import { isFired } from '../../shared/orders/courses';
import type { OrderLine } from '../../shared/orders/lines';
import type { Driver } from '../db';
import type { OrderRow } from '../db/rows';
import { enqueueKitchenPrintJob, notifyKitchenCancel } from '../kitchen/notices';
import { kitchenLabel } from './change';

/**
 * Call it once the cancel is committed, with the order as it was before. `paperFor` is empty for the till, which
 * prints its own slip.
 */
export async function tellKitchenOfCancel(
  db: Driver,
  order: OrderRow,
  by: string,
  paperFor = '',
): Promise<void> {
  const items = parseJsonArray<OrderLine>(order.items).filter(Boolean);
  const work = { orderId: order.id, items, tableName: kitchenLabel(order) };
  await notifyKitchenCancel(db, { ...work, by, scope: 'order', orderDate: order.date });
  const fired = items.filter(isFired);
  if (paperFor && fired.length > 0) {
    await enqueueKitchenPrintJob(db, { ...work, items: fired, createdBy: paperFor, kind: 'cancel' });
  }
}

import { parseJsonArray } from '../../shared/json';
import type { OrderLine } from '../../shared/orders/lines';
import type { Driver } from '../db';
import type { OrderRow } from '../db/rows';
import { notifyKitchenCancel } from '../kitchen/notices';
import { kitchenLabel } from './change';

/** Call it once the cancel is committed, with the order as it was before. */
export function tellKitchenOfCancel(db: Driver, order: OrderRow, by: string): Promise<void> {
  return notifyKitchenCancel(db, {
    orderId: order.id,
    items: parseJsonArray<OrderLine>(order.items).filter(Boolean),
    tableName: kitchenLabel(order),
    by,
    scope: 'order',
    orderDate: order.date,
  });
}

import { parseJsonArray } from '../../shared/json';
import type { KitchenNews } from '../../shared/kitchen';
import { isFired } from '../../shared/orders/courses';
import type { OrderLine } from '../../shared/orders/lines';
import type { Transaction } from '../db';
import type { OrderRow } from '../db/rows';
import { enqueueKitchenPrintJob, notifyKitchenCancel } from '../kitchen/notices';
import { kitchenLabel } from './change';

/** `order` is as it was before the cancel. `paperFor` is empty for the till, which prints its own slip. */
export async function tellKitchenOfCancel(
  tx: Transaction,
  order: OrderRow,
  by: string,
  paperFor = '',
): Promise<KitchenNews> {
  const items = parseJsonArray<OrderLine>(order.items).filter(line => line && isFired(line));
  const work = { orderId: order.id, items, tableName: kitchenLabel(order) };
  const cards = await notifyKitchenCancel(tx, { ...work, by, scope: 'order', orderDate: order.date });
  if (!paperFor || items.length === 0) return cards;
  delete cards.on_paper;
  return {
    ...cards,
    ...(await enqueueKitchenPrintJob(tx, { ...work, createdBy: paperFor, kind: 'cancel' })),
  };
}

import type { Request } from 'express';
import type { KitchenNews } from '../../../shared/kitchen';
import { kitchenQueueOwner } from '../../access/waiters';
import type { Transaction } from '../../db';
import { sendToKitchen } from '../../kitchen/notices';
import { firedLines } from '../courses';
import type { BookedSale } from './write';

/** In the sale's transaction: a sale that is booked is also cooked. */
export function sendSaleToKitchen(tx: Transaction, sale: BookedSale, req: Request): Promise<KitchenNews> {
  const { id, lines, table, session, body } = sale;
  // A name that was typed for the invoice of an ordinary sale says nothing to the cook.
  const isPickup = sale.openTicket && sale.method.kind !== 'credit';
  const work = {
    orderId: id,
    items: firedLines(lines),
    createdBy: session?.name ?? body.cashier.name,
    tableName: table?.name ?? (isPickup ? body.buyer.name : ''),
  };
  return sendToKitchen(tx, work, kitchenQueueOwner(req, session) || null);
}

import type { Request } from 'express';
import { kitchenQueueOwner } from '../../access/waiters';
import type { Driver } from '../../db';
import { fileSale } from '../../einvoice/sales';
import { publish } from '../../eventBus';
import { sendToKitchen } from '../../kitchen/notices';
import { firedLines } from '../courses';
import type { SaleReply } from './reply';
import type { BookedSale } from './write';

/** What the sale is to others. A step gives what it adds to the reply. */
type AfterSale = (db: Driver, sale: BookedSale, req: Request) => Promise<Partial<SaleReply>>;

/** In this order, once the sale is on the disk. */
const steps: AfterSale[] = [tellKitchen, tellScreens, fileInvoice];

/** The sale stands, whatever goes wrong here. */
export async function afterSale(db: Driver, sale: BookedSale, req: Request): Promise<Partial<SaleReply>> {
  const news: Partial<SaleReply> = {};
  for (const step of steps) {
    try {
      Object.assign(news, await step(db, sale, req));
    } catch (error) {
      console.error(`[Orders] after sale ${sale.id}:`, error);
    }
  }
  return news;
}

async function tellKitchen(db: Driver, sale: BookedSale, req: Request) {
  const { id, lines, table, session, body } = sale;
  // A name that was typed for the invoice of an ordinary sale says nothing to the cook.
  const isPickup = sale.openTicket && sale.method.kind !== 'credit';
  const tableName = table?.name ?? (isPickup ? body.buyer.name : '');
  const work = {
    orderId: id,
    items: firedLines(lines),
    createdBy: session?.name ?? body.cashier.name,
    tableName,
  };
  await sendToKitchen(db, work, kitchenQueueOwner(req, session) || null);
  return {};
}

/** Only the hosted server has screens that listen. */
async function tellScreens(_db: Driver, sale: BookedSale, req: Request) {
  const { bid, branch } = req.ownerSession ?? {};
  if (!bid) return {};
  publish(bid, 'orders', { branch, id: sale.id });
  publish(bid, 'kds', { branch, id: sale.id });
  if (kitchenQueueOwner(req, sale.session)) publish(bid, 'print-jobs', { branch, id: sale.id });
  if (sale.table?.id) publish(bid, 'tables', { branch, id: sale.table.id });
  return {};
}

/** The last step: it may wait five seconds, and the kitchen must not. */
async function fileInvoice(db: Driver, { id, filesInvoice }: BookedSale) {
  return filesInvoice ? { jofotara: await fileSale(db, id) } : {};
}

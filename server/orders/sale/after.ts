import type { Request } from 'express';
import type { NewSaleReply } from '../../../shared/orders/sale';
import { kitchenQueueOwner } from '../../access/waiters';
import type { Driver } from '../../db';
import { fileSale } from '../../einvoice/sales';
import { publish } from '../../eventBus';
import type { BookedSale } from './write';

/** What the sale is to others. A step gives what it adds to the reply. */
type AfterSale = (db: Driver, sale: BookedSale, req: Request) => Promise<Partial<NewSaleReply>>;

/** In this order, once the sale is on the disk. */
const steps: AfterSale[] = [tellScreens, fileInvoice];

/** The sale stands, whatever goes wrong here. */
export async function afterSale(db: Driver, sale: BookedSale, req: Request): Promise<Partial<NewSaleReply>> {
  const news: Partial<NewSaleReply> = {};
  for (const step of steps) {
    try {
      Object.assign(news, await step(db, sale, req));
    } catch (error) {
      console.error(`[Orders] after sale ${sale.id}:`, error);
    }
  }
  return news;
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

/** The last step: it may wait five seconds, and the screens must not. */
async function fileInvoice(db: Driver, { id, filesInvoice }: BookedSale) {
  return filesInvoice ? { jofotara: await fileSale(db, id) } : {};
}

import type { NewSaleReply } from '../../../shared/orders/sale';
import type { Driver } from '../../db/contract';
import { fileSale } from '../../einvoice/sales';
import type { Caller } from '../caller';
import type { BookedSale } from './write';

/** What the sale is to others. A step gives what it adds to the reply. */
type AfterSale = (db: Driver, sale: BookedSale, caller: Caller) => Promise<Partial<NewSaleReply>>;

/** In this order, once the sale is on the disk. */
const steps: AfterSale[] = [tellScreens, fileInvoice];

/** The sale stands, whatever goes wrong here. */
export async function afterSale(
  db: Driver,
  sale: BookedSale,
  caller: Caller,
): Promise<Partial<NewSaleReply>> {
  const news: Partial<NewSaleReply> = {};
  for (const step of steps) {
    try {
      Object.assign(news, await step(db, sale, caller));
    } catch (error) {
      console.error(`[Orders] after sale ${sale.id}:`, error);
    }
  }
  return news;
}

async function tellScreens(_db: Driver, { id, table }: BookedSale, caller: Caller) {
  caller.tellScreens(id, table?.id);
  return {};
}

/** The last step: it may wait five seconds, and the screens must not. */
async function fileInvoice(db: Driver, { id, filesInvoice }: BookedSale) {
  return filesInvoice ? { jofotara: await fileSale(db, id) } : {};
}

import type { KitchenPrinters } from './kitchenPrinters';
import { type CancelledLines, printCancelNotice } from './printCancelNotice';
import type { KitchenFailure } from './printTickets';
import { type KitchenOrder, routeKitchenTickets } from './routeKitchenTickets';

/** Neither ever throws; both answer the printers that failed. */
export type KitchenPrinting = {
  /** For tickets that other devices have ordered. */
  printers: KitchenPrinters;
  printTickets: (order: KitchenOrder) => Promise<KitchenFailure[]>;
  printCancel: (cancelled: CancelledLines) => Promise<KitchenFailure[]>;
};

/** What a way to print becomes the kitchen's by; one that has none does not load any of this. */
export const kitchenPrinting = (printers: KitchenPrinters): KitchenPrinting => ({
  printers,
  printTickets: order => routeKitchenTickets(printers, order),
  printCancel: cancelled => printCancelNotice(printers, cancelled),
});

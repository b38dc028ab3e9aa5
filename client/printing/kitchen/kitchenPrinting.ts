import { type CancelledLines, printCancelNotice } from './printCancelNotice';
import type { KitchenFailure } from './printTickets';
import { type KitchenOrder, routeKitchenTickets } from './routeKitchenTickets';

/** How a device reaches the printers of the kitchen, each by the name under which departments are bound to it. */
export type KitchenPrinters = {
  /** Rejects with the reason when the ticket did not come out. */
  printTicket: (printer: string, html: string, options: { beep: boolean }) => Promise<void>;
  /** The one of them that also prints the receipts. */
  receiptPrinter: () => Promise<ReceiptPrinter>;
};

export type ReceiptPrinter = {
  /** '' when it is none of the kitchen's. */
  name: string;
  /** Nobody chose it: it is the one that the system prints to by itself. */
  isSystemDefault: boolean;
};

/** Neither ever throws; both answer the printers that failed. */
export type KitchenPrinting = {
  printTickets: (order: KitchenOrder) => Promise<KitchenFailure[]>;
  printCancel: (cancelled: CancelledLines) => Promise<KitchenFailure[]>;
};

/** What a way to print becomes the kitchen's by; one that has none does not load any of this. */
export const kitchenPrinting = (printers: KitchenPrinters): KitchenPrinting => ({
  printTickets: order => routeKitchenTickets(printers, order),
  printCancel: cancelled => printCancelNotice(printers, cancelled),
});

import { createElement } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import type { OrderLine } from '../../shared/orders/lines';
import { ReceiptView } from '../receipts/ReceiptView';
import type { ReceiptData } from '../receipts/receiptData';
import type { KitchenFailure, PrintOutcome } from './printOutcome';

export type ReceiptPrintOptions = {
  /** The sale was paid by a method that opens the drawer (`paidWithDrawerMethod`). */
  openDrawer?: boolean;
};

/** Prints a customer's receipt on this device's receipt printer. */
export async function printReceipt(
  receipt: ReceiptData,
  _options: ReceiptPrintOptions = {},
): Promise<PrintOutcome> {
  const root = createRoot(document.getElementById('print-root')!);
  flushSync(() => root.render(createElement(ReceiptView, { receipt })));
  window.print();
  root.unmount();
  return { ok: true };
}

/** What the kitchen has to know of an order. Texts come translated. */
export type KitchenOrder = {
  orderId: string;
  orderSeq: number | null;
  /** The lines as they were sold. */
  items: OrderLine[];
  cashierName?: string;
  /** The channel's own switch; on when missing. */
  kitchenEnabled?: boolean;
  /** Only when this order's receipt really prints: then its printer gets no ticket of the same order. */
  receiptWillPrint: boolean;
  channelName?: string;
  /** "Dine-in" */
  orderTypeLabel?: string;
  /** "Table 12", or the customer's name. */
  tableLabel?: string;
  /** "Hall: Terrace" */
  zoneLabel?: string;
  /** "Waiter: Samer" */
  waiterLabel?: string;
  /** "Pickup 14:30" */
  dueLabel?: string;
};

/** Prints a ticket on each kitchen printer that the order concerns, and says which ones failed. */
export async function printKitchenTickets(_order: KitchenOrder): Promise<KitchenFailure[]> {
  return []; // a plain browser reaches no kitchen printers
}

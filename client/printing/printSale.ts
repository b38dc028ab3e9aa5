import { createElement, type ReactNode } from 'react';
import type { ReceiptData } from '../receipts/receiptData';
import type { KitchenPrinting } from './kitchen/kitchenPrinting';
import type { CancelledLines } from './kitchen/printCancelNotice';
import type { KitchenFailure } from './kitchen/printTickets';
import type { KitchenOrder } from './kitchen/routeKitchenTickets';
import { type Paper, paper } from './paper';
import type { PrintOutcome } from './printOutcome';
import { withPrintRoot } from './printRoot';
import type { ReceiptPrintOptions } from './printTransport';
import { printTransport } from './transports';

/** Prints a customer's receipt on this device's receipt printer. */
export const printReceipt = (receipt: ReceiptData, options?: ReceiptPrintOptions) =>
  printRenderedReceipt(({ ReceiptDocument }) => createElement(ReceiptDocument, { receipt }), options);

/** The same for a receipt that the caller draws, such as the sample of a design. */
export async function printRenderedReceipt(
  draw: (paper: Paper) => ReactNode,
  options: ReceiptPrintOptions = {},
): Promise<PrintOutcome> {
  try {
    const { printReceipt } = await printTransport();
    return await withPrintRoot(draw(await paper()), sheet => printReceipt(sheet, options));
  } catch (error) {
    return { ok: false, error: (error as Error).message, printer: '' };
  }
}

/** Prints a ticket on each kitchen printer that the order concerns, and answers which ones failed. */
export const printKitchenTickets = (order: KitchenOrder) => inKitchen(kitchen => kitchen.printTickets(order));

/** Tells the kitchen on paper what is not to be cooked any more, and answers which printers failed. */
export const printKitchenCancel = (cancelled: CancelledLines) =>
  inKitchen(kitchen => kitchen.printCancel(cancelled));

async function inKitchen(
  print: (kitchen: KitchenPrinting) => Promise<KitchenFailure[]>,
): Promise<KitchenFailure[]> {
  try {
    const { kitchen } = await printTransport();
    return kitchen ? await print(kitchen) : [];
  } catch (error) {
    return [{ category: '', printer: '', reason: (error as Error).message }];
  }
}

import { browserRoad } from './browserRoad';
import type { PrintOutcome } from './printOutcome';

/** A way from this page to the printers of the device. */
export type PrintRoad = {
  /** `sheet` stands in the page's print root until the answer. */
  printReceipt: (sheet: HTMLElement, options: ReceiptPrintOptions) => Promise<PrintOutcome>;
  /** A document of its own for the receipt printer. */
  printSlip: (html: string) => Promise<PrintOutcome>;
  /** Missing on a device that reaches no kitchen printers; its tickets are printed by one that does. */
  kitchen?: KitchenRoad;
};

export type ReceiptPrintOptions = {
  /** The drawer opens with the receipt, where the printer does both. */
  openDrawer?: boolean;
};

export type KitchenRoad = {
  /** Rejects with the reason when the ticket did not come out. */
  printTicket: (printer: string, html: string, options: { beep: boolean }) => Promise<void>;
  /** The name that the kitchen has for the printer of the receipts; '' when it is none of the kitchen's. */
  receiptPrinter: () => Promise<ReceiptPrinter>;
};

export type ReceiptPrinter = {
  name: string;
  /** Nobody chose it: it is the one that the system prints to by itself. */
  isSystemDefault: boolean;
};

/** Chosen anew for each print. Every other way to print joins here. */
export const printRoad = (): PrintRoad => browserRoad;

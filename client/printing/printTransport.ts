import type { KitchenPrinters } from './kitchen/kitchenPrinters';
import type { PrintOutcome } from './printOutcome';

/** A way from this page to the printers of the device. */
export type PrintTransport = {
  /** `sheet` stands in the page's print root until the answer. */
  printReceipt: (sheet: HTMLElement, options: ReceiptPrintOptions) => Promise<PrintOutcome>;
  /** A document of its own for the receipt printer. */
  printSlip: (html: string) => Promise<PrintOutcome>;
  /** Rejects with the reason. Missing where no drawer can be reached. */
  openDrawer?: () => Promise<void>;
  /** Missing on a device that reaches no kitchen printers; its tickets are printed by one that does. */
  kitchen?: KitchenPrinters;
};

export type ReceiptPrintOptions = {
  /**
   * Opens the drawer together with the receipt, when the printer is set to do so. In the desktop program
   * `kickCashDrawer` opens it.
   */
  openDrawer?: boolean;
};

import { formatOrderRef } from '../../shared/orders/reference';
import { notifier } from '../app/NotifyProvider';
import { translate as t } from '../i18n/language';
import type { CancelledLines } from './kitchen/printCancelNotice';
import type { KitchenFailure } from './kitchen/printTickets';
import type { KitchenOrder } from './kitchen/routeKitchenTickets';
import type { PrintOutcome } from './printOutcome';
import { printKitchenCancel, printKitchenTickets } from './printSale';

/** Says what went wrong with a receipt or a slip; of a good print nothing. */
export function tellPrintProblem(outcome: PrintOutcome): void {
  if (!outcome.ok) {
    const { error, printer } = outcome;
    tell(error || t('Receipt printing failed — check printer "{printer}".', { printer }), 'error');
  } else if (outcome.skipped) {
    tell(t('No receipt printer is set up on this device — open Devices & Printers.'), 'warning');
  }
}

/** Prints an order's tickets in the kitchen. What does not come out waits in a notice, to be printed again. */
export async function printInKitchen(order: KitchenOrder): Promise<void> {
  const printAgain = (onlyOn: string) => printInKitchen({ ...order, onlyOn });
  tellKitchenProblems(await printKitchenTickets(order), { ...order, printAgain });
}

/** The same for what the kitchen is not to cook any more. */
export async function printCancelInKitchen(cancelled: CancelledLines): Promise<void> {
  const printAgain = (onlyOn: string) => printCancelInKitchen({ ...cancelled, onlyOn });
  tellCancelProblems(await printKitchenCancel(cancelled), { ...cancelled, printAgain });
}

/** Whose paper it was, unless the server's queue keeps it. */
type Unprinted = {
  orderId?: string;
  orderSeq?: number | null;
  printAgain: (printer: string) => Promise<void>;
};

export function tellKitchenProblems(failures: KitchenFailure[], unprinted?: Unprinted): void {
  for (const { category: dept, printer } of failures) {
    const text = t('Kitchen ticket failed for {dept} — check printer "{printer}".', { dept, printer });
    tellOfPrinter(printer, text, unprinted);
  }
}

export function tellCancelProblems(failures: KitchenFailure[], unprinted?: Unprinted): void {
  for (const { printer } of failures) {
    tellOfPrinter(printer, t('Cancel notice failed — check printer "{printer}".', { printer }), unprinted);
  }
}

function tellOfPrinter(printer: string, text: string, unprinted?: Unprinted): void {
  const unseen = unprinted && {
    order: formatOrderRef(unprinted.orderSeq, unprinted.orderId),
    printAgain: () => unprinted.printAgain(printer),
  };
  const unread = t('The kitchen printers could not be read. Tell the kitchen yourself.');
  notifier().notify(printer ? text : unread, 'error', t('Printing problem'), unseen);
}

const tell = (text: string, kind: 'error' | 'warning') =>
  notifier().notify(text, kind, t('Printing problem'));

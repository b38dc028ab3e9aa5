import type { OrderLine } from '../../../shared/orders/lines';
import type { KitchenPrinters } from './kitchenPrinters';
import { groupLinesByPrinter } from './printerGroups';
import { isDueOn, type KitchenFailure, printTickets } from './printTickets';
import { PRINTERS_UNKNOWN } from './routeKitchenTickets';
import { loadKitchenRouting } from './routing';

export type CancelledLines = {
  orderId?: string;
  orderSeq?: number | null;
  /** What is not to be cooked any more. */
  items: OrderLine[];
  cashierName?: string;
  /** "Table 12", or whose order it was. */
  tableLabel?: string;
  /** A printer that did not print the first time; the others have theirs. */
  onlyOn?: string;
};

/**
 * Tells every printer that had a ticket with these lines. Nothing holds a cancel back, not even the receipt's
 * printer.
 */
export async function printCancelNotice(
  printers: KitchenPrinters,
  { items, onlyOn, ...facts }: CancelledLines,
): Promise<KitchenFailure[]> {
  if (items.length === 0) return [];
  const routing = await loadKitchenRouting();
  if (!routing) return [PRINTERS_UNKNOWN];
  return printTickets(
    printers,
    groupLinesByPrinter(items, routing.bindings),
    { ...facts, cancelled: true },
    routing,
    isDueOn(onlyOn),
  );
}

import type { OrderLine } from '../../../shared/orders/lines';
import type { KitchenRoad } from '../roads';
import { groupLinesByPrinter } from './printerGroups';
import { type KitchenFailure, printTickets } from './printTickets';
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
};

/** Tells every printer that had a ticket with these lines. Nothing holds a cancel back, not even the receipt's printer. */
export async function printCancelNotice(
  road: KitchenRoad,
  { items, ...facts }: CancelledLines,
): Promise<KitchenFailure[]> {
  if (items.length === 0) return [];
  const routing = await loadKitchenRouting();
  if (!routing) return [PRINTERS_UNKNOWN];
  return printTickets(
    road,
    groupLinesByPrinter(items, routing.printers),
    { ...facts, cancelled: true },
    routing,
  );
}

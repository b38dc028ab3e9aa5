import { formatOrderRef } from '../../../shared/orders/reference';
import { type KitchenTicket, KitchenTicketHtml } from '../../receipts/kitchenTicket';
import { embedFonts } from '../embedFonts';
import type { KitchenPrinters } from './kitchenPrinters';
import type { PrinterGroup } from './printerGroups';
import type { KitchenRouting } from './routing';

/** A kitchen printer that did not get its ticket. */
export type KitchenFailure = {
  /** The departments that it serves. */
  category: string;
  printer: string;
  reason: string;
};

/** What stands on every ticket of an order. */
export type TicketFacts = Omit<
  KitchenTicket,
  'sections' | 'orderRef' | 'forExpo' | 'ticketIndex' | 'ticketCount'
> & { orderId?: string; orderSeq?: number | null };

/** One ticket after the other; one that fails does not stop the next. Those that are not due keep their numbers. */
export async function printTickets(
  printers: KitchenPrinters,
  groups: PrinterGroup[],
  { orderId, orderSeq, ...facts }: TicketFacts,
  { expoDevice, beep }: KitchenRouting,
  isDue: (group: PrinterGroup) => boolean = () => true,
): Promise<KitchenFailure[]> {
  const failures: KitchenFailure[] = [];
  for (const [at, { device, sections }] of groups.entries()) {
    if (!isDue({ device, sections })) continue;
    try {
      const ticket = KitchenTicketHtml({
        ...facts,
        sections,
        orderRef: formatOrderRef(orderSeq, orderId),
        forExpo: device === expoDevice,
        ticketIndex: at + 1,
        ticketCount: groups.length,
      });
      await printers.printTicket(device, await embedFonts(ticket), { beep });
    } catch (error) {
      const reason = (error as Error | undefined)?.message || 'threw';
      failures.push({ category: departmentsOf({ sections }), printer: device, reason });
    }
  }
  return failures;
}

/** Without a printer all are due: nobody knew which ones there are. */
export const isDueOn =
  (printer = '') =>
  ({ device }: PrinterGroup): boolean =>
    printer === '' || device === printer;

export const departmentsOf = ({ sections }: Pick<PrinterGroup, 'sections'>): string =>
  sections.map(({ category }) => category).join(' · ');

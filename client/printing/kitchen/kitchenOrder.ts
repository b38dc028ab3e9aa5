import type { PaperLine } from '../../../shared/orders/kitchenLines';
import type { PrintOutcome } from '../printOutcome';
import type { TicketFacts } from './printTickets';

/** What the kitchen has to know of an order, or of what is not to be cooked any more. */
export type KitchenOrder = TicketFacts & {
  orderId: string;
  orderSeq: number | null;
  /** The lines as they were sold. */
  items: PaperLine[];
  /** The sales channel's own switch; on when missing. */
  kitchenEnabled?: boolean;
  /** Of this very order, when it prints: where it comes out, the kitchen needs no second paper. */
  receipt?: Promise<PrintOutcome>;
};

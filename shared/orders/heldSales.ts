import type { DoneReply } from '../replies';

/** `POST /api/held-sales`. What a till parks is its own business and comes back as it was sent. */
export type HoldRequest = {
  /** The sale's own id. Held again under it, after an answer that got lost, it waits only once. */
  id?: string;
  cart: object[];
  discount: object;
  label: string;
  cashier_id: string;
  cashier_name: string;
};
export type HoldReply = DoneReply & { id: string };

/** One element of `GET /api/held-sales` */
export type ListedHeldSale = {
  id: string;
  label: string;
  item_count: number;
  total: number;
  cashier_name: string;
  created_at: string;
};

/** `GET /api/held-sales/:id` */
export type HeldSale = Pick<ListedHeldSale, 'id' | 'label' | 'item_count' | 'total'> & {
  cart: object[];
  discount: object | null;
};

/** `DELETE /api/held-sales/:id`. Of two tills that resume one sale, the one that took it away has it. */
export type UnholdReply = DoneReply & { was_held: boolean };

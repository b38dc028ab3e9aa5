import type { RoundReply, RoundRequest } from '../../../shared/orders/billRequests';
import type { SaleReply, SaleRequest } from '../../../shared/orders/sale';
import type { api, Reply, RequestOptions } from '../api';
import { mayBeBooked } from './attempts';

/** Dishes for a table's bill, or for an order that is fetched. */
export type TableRound = {
  /** Under it the round is booked once, however often it is sent. */
  id: string;
  /** A table's first round has no bill yet, and opens one. */
  orderId?: string | null;
  dishes: RoundRequest;
  /** What only an opening says: which table, for how many guests, who serves them. */
  opening: Partial<SaleRequest>;
};

type Sending = {
  post: typeof api.post;
  options: RequestOptions;
  wasLocked: boolean;
  /** While nobody knows what became of the round it stays as it is, and outlives its page: the very same goes again. */
  lock: (locked: boolean) => void;
};

export async function sendRound(
  { id, orderId, dishes, opening }: TableRound,
  { post, options, wasLocked, lock }: Sending,
): Promise<Reply<SaleReply | RoundReply>> {
  lock(true);
  const reply = orderId
    ? await post<RoundReply, RoundRequest>(
        `/api/orders/${encodeURIComponent(orderId)}/items`,
        { ...dishes, client_round_id: id },
        options,
      )
    : await post<SaleReply, SaleRequest>(
        '/api/orders',
        { ...dishes, ...opening, payment_method: '', client_order_id: id },
        options,
      );
  if (!reply.ok) lock(mayBeBooked(reply, wasLocked));
  return reply;
}

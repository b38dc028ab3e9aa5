import { useEffect, useState } from 'react';
import type { RoundReply, RoundRequest } from '../../../shared/orders/bill';
import type { Bill } from '../../../shared/orders/storedOrder';
import type { FloorTable } from '../../../shared/tables';
import type { WaiterContextReply } from '../../../shared/waiters';
import { NO_ANSWER, type Reply } from '../../app/api';
import { newIdempotencyKey } from '../../app/callerId';
import { notifier } from '../../app/NotifyProvider';
import { usePolled } from '../../app/usePolled';
import { useSubmit } from '../../app/useSubmit';
import { useLang } from '../../i18n/language';
import { asWaiter, waiter } from '../session';
import { channelOf, itemsOf, roundPreview, type WaiterRoundLine } from './round';
import { keepUnanswered, type SentRound, unansweredRound } from './unanswered';

/** The gate refuses these before the round is looked at, so they say nothing about an earlier attempt. */
const TURNED_AWAY = [401, 403, 429];

/** The round of a bill that was closed under it. It waits for the waiter to go back and pick the table again. */
let leftOver: { tableId: string; lines: WaiterRoundLine[] } | undefined;

type Ends = { onSent: () => void; reloadMenu: () => void };

/** A table's bill, and the round that is being put together for it. */
export function useRound(table: FloorTable, context: WaiterContextReply, { onSent, reloadMenu }: Ends) {
  const { t } = useLang();
  const { notify } = notifier();
  const [unanswered, setUnanswered] = useState(() => unansweredRound(table.id));
  const [orderId, setOrderId] = useState(table.order?.id);
  const [lines, setLines] = useState(
    unanswered?.lines ?? (leftOver?.tableId === table.id ? leftOver.lines : []),
  );
  const [billClosed, setBillClosed] = useState(false);
  const [guests, setGuests] = useState(unanswered?.guests ?? 0);
  const bill = usePolled<Bill>(orderId ? `/api/orders/${orderId}` : null, 10_000, asWaiter);
  const printed = Boolean((bill.data ?? table.order)?.bill_printed_at);
  const preview = roundPreview(lines, context);

  // A round in doubt is kept by `keepUnanswered` alone: taken up from here, it would be sent under a new id.
  useEffect(() => {
    leftOver = billClosed && !unanswered ? { tableId: table.id, lines } : undefined;
  }, [billClosed, unanswered, table.id, lines]);

  const { submit, busy } = useSubmit((_, round: SentRound) => {
    keepUnanswered(table.id, round);
    const dishes: RoundRequest = { items: itemsOf(round.lines), total: preview.total };
    const options = { failure: t('Could not send the order.') };
    if (round.orderId) {
      return waiter.post<RoundReply>(
        `/api/orders/${round.orderId}/items`,
        { ...dishes, client_round_id: round.callerId },
        options,
      );
    }
    const opening = {
      table_id: table.id,
      payment_method: '',
      sales_channel_id: channelOf(context) || undefined,
      guest_count: round.guests,
      client_order_id: round.callerId,
    };
    return waiter.post<RoundReply>('/api/orders', { ...dishes, ...opening }, options);
  });

  async function send() {
    const round = unanswered ?? { callerId: newIdempotencyKey(), orderId, lines, guests, at: Date.now() };
    const reply = await submit(round);
    if (!reply) return;
    const lost = !reply.ok && reply.code === NO_ANSWER;
    const open = lost || (unanswered && TURNED_AWAY.includes(reply.status)) ? round : undefined;
    keepUnanswered(table.id, open);
    setUnanswered(open);
    if (lost) return notify(t('Could not send the order.'), 'error');
    if (!reply.ok) return reply.status === 401 || explain(reply);
    notify(
      reply.data.duplicate ? t('Already sent — the kitchen has it ✓') : t('Sent to the kitchen ✓'),
      'success',
    );
    leftOver = undefined;
    onSent();
  }

  async function explain({ code, error, data }: Extract<Reply, { ok: false }>) {
    if (code === 'table_open' && (await joinOpenBill())) {
      return notify(
        t(
          'This table was just opened on another device — your round is kept. Send again to add it to that bill.',
        ),
        'warning',
      );
    }
    if (code === 'order_closed' || code === 'order_not_found') setBillClosed(true);
    if (code === 'bill_printed') bill.refresh();
    if (code === 'out_of_stock' || code === 'not_in_catalog') reloadMenu();
    const closed = t(
      'This table’s bill was closed on another device. Your round is still here — go back and pick the table again.',
    );
    const texts: Record<string, string> = {
      no_open_till: t('No till is open in this branch. Open a shift on the till first, then send again.'),
      bill_printed: t('Bill printed — ask the cashier to add items.'),
      out_of_stock: t('Out of stock — remove from the round: {names}', {
        names: [data.items].flat().join('، '),
      }),
      order_closed: closed,
      order_not_found: closed,
    };
    notify(texts[code] ?? error, 'error');
  }

  async function joinOpenBill(): Promise<boolean> {
    const floor = await waiter.get<FloorTable[]>('/api/tables');
    const order = floor.ok && floor.data.find(({ id }) => id === table.id)?.order;
    if (order) setOrderId(order.id);
    return Boolean(order);
  }

  /** What may have been booked is sent again as it was, so it cannot be changed. */
  const locked = busy || unanswered !== undefined;

  function change(edit: (lines: WaiterRoundLine[]) => WaiterRoundLine[]) {
    if (locked) notify(t('Nothing can be added until this round has arrived.'), 'warning');
    else setLines(edit);
  }

  return {
    orderId,
    bill,
    printed,
    lines,
    change,
    guests,
    setGuests,
    preview,
    send,
    busy,
    locked,
    inDoubt: unanswered !== undefined,
  };
}

export type Round = ReturnType<typeof useRound>;

import { useRef, useState } from 'react';
import type { Bill } from '../../../shared/orders/bill';
import type { RoundReply, RoundRequest } from '../../../shared/orders/billRequests';
import type { SaleReply, SaleRequest } from '../../../shared/orders/sale';
import { isBillOpen } from '../../../shared/orders/standing';
import type { FloorTable } from '../../../shared/tables';
import type { WaiterContextReply } from '../../../shared/waiters';
import { factsOf, NO_ANSWER, type Reply } from '../../app/api';
import { mayBeBooked } from '../../app/attempts';
import { newIdempotencyKey } from '../../app/callerId';
import { notifier } from '../../app/NotifyProvider';
import { usePolled } from '../../app/usePolled';
import { useSubmit } from '../../app/useSubmit';
import { useLang } from '../../i18n/language';
import { asWaiter, waiter } from '../session';
import { waiterErrorText } from '../waiterErrorText';
import { channelOf, itemsOf, roundPreview, type WaiterRoundLine } from './round';
import { forgetRound, keepRound, readRound, type TypedRound } from './storedRound';

type SentRound = Required<TypedRound>;

type Ends = { onLeave: () => void; reloadMenu: () => void };

/** A table's bill, and the round that is being put together for it. */
export function useRound(table: FloorTable, context: WaiterContextReply, { onLeave, reloadMenu }: Ends) {
  const { t } = useLang();
  const { notify } = notifier();
  const [round, setRound] = useState<TypedRound>(() => readRound(table.id) ?? { lines: [], guests: 0 });
  /** Two quick taps fall between the same two renderings. */
  const latest = useRef(round);
  const inDoubt = round.sent !== undefined;
  const [orderId, setOrderId] = useState(table.order?.id);
  const [refusedAsClosed, setRefusedAsClosed] = useState(false);
  const bill = usePolled<Bill>(orderId ? `/api/orders/${orderId}` : null, 10_000, asWaiter);
  /** The guests have paid, and others may sit here by now. */
  const closed = refusedAsClosed || (bill.data !== undefined && !isBillOpen(bill.data));
  const printed = Boolean((bill.data ?? table.order)?.bill_printed_at);
  const preview = roundPreview(round.lines, context);

  function keep(next: TypedRound) {
    latest.current = next;
    keepRound(table.id, next);
    setRound(next);
  }

  const { submit, busy } = useSubmit(
    (_, { lines, guests, sent }: SentRound): Promise<Reply<SaleReply | RoundReply>> => {
      const dishes: RoundRequest = { items: itemsOf(lines), total: preview.total };
      const options = { failure: t('Could not send the order.') };
      if (sent.orderId) {
        return waiter.post<RoundReply, RoundRequest>(
          `/api/orders/${sent.orderId}/items`,
          { ...dishes, client_round_id: sent.callerId },
          options,
        );
      }
      const opening: SaleRequest = {
        ...dishes,
        table_id: table.id,
        payment_method: '',
        sales_channel_id: channelOf(context) || undefined,
        guest_count: guests,
        client_order_id: sent.callerId,
      };
      return waiter.post<SaleReply, SaleRequest>('/api/orders', opening, options);
    },
  );

  async function send() {
    const { sent: before, ...typed } = latest.current;
    const sending = { ...typed, sent: before ?? { callerId: newIdempotencyKey(), orderId } };
    // Should the page end before the answer, the round is in doubt.
    keepRound(table.id, sending);
    const reply = await submit(sending);
    if (!reply) return;
    if (reply.ok) {
      forgetRound(table.id);
      notify(
        reply.data.duplicate ? t('Already sent — the kitchen has it ✓') : t('Sent to the kitchen ✓'),
        'success',
      );
      return onLeave();
    }
    keep(mayBeBooked(reply, before !== undefined) ? sending : typed);
    if (reply.code === NO_ANSWER) return notify(t('Could not send the order.'), 'error');
    return reply.status === 401 || explain(reply);
  }

  async function explain(reply: Extract<Reply, { ok: false }>) {
    const { code, error } = reply;
    if (code === 'table_open' && (await joinOpenBill())) {
      return notify(
        t(
          'This table was just opened on another device — your round is kept. Send again to add it to that bill.',
        ),
        'warning',
      );
    }
    if (code === 'order_closed' || code === 'order_not_found') setRefusedAsClosed(true);
    if (code === 'bill_printed') bill.refresh();
    if (code === 'out_of_stock' || code === 'not_in_catalog') reloadMenu();
    const texts: Record<string, string> = {
      no_open_till: t('No till is open in this branch. Open a shift on the till first, then send again.'),
      bill_printed: t('Bill printed — ask the cashier to add items.'),
      out_of_stock: t('Out of stock — remove from the round: {names}', {
        names: factsOf(reply, 'out_of_stock')?.items?.join('، ') ?? '',
      }),
      order_closed: closedText(),
      order_not_found: closedText(),
    };
    notify(texts[code] ?? error, 'error');
  }

  const closedText = () =>
    latest.current.lines.length > 0
      ? t(
          'This table’s bill was closed on another device. Your round is still here — go back and pick the table again.',
        )
      : waiterErrorText({ code: 'order_closed', error: '' });

  async function joinOpenBill(): Promise<boolean> {
    const floor = await waiter.get<FloorTable[]>('/api/tables');
    const order = floor.ok && floor.data.find(({ id }) => id === table.id)?.order;
    if (order) setOrderId(order.id);
    return Boolean(order);
  }

  /** What may have been booked is sent again as it was, so it cannot be changed. */
  const locked = busy || inDoubt;

  function change(edit: (lines: WaiterRoundLine[]) => WaiterRoundLine[]) {
    if (locked) notify(t('Nothing can be added until this round has arrived.'), 'warning');
    else keep({ ...latest.current, lines: edit(latest.current.lines) });
  }

  /** Whoever goes back has given the round up, unless it may have been booked or its bill was closed under it. */
  function leave() {
    if (!inDoubt && !closed) forgetRound(table.id);
    onLeave();
  }

  return {
    orderId,
    bill,
    printed,
    closed: closed ? closedText() : undefined,
    lines: round.lines,
    change,
    guests: round.guests,
    setGuests: (guests: number) => keep({ ...latest.current, guests }),
    preview,
    send,
    leave,
    busy,
    locked,
    inDoubt,
    /** What is typed is another round, whatever became of the one that was sent. */
    startAfresh() {
      const { sent: _, ...typed } = latest.current;
      keep(typed);
      void bill.refresh();
    },
  };
}

export type Round = ReturnType<typeof useRound>;

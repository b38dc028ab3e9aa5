import { useRef, useState } from 'react';
import { fallsShort, HALF_FILS, numberOf, r3 } from '../../../shared/money/fils';
import type { Bill } from '../../../shared/orders/bill';
import type { BillDiscountReply, BillDiscountRequest } from '../../../shared/orders/billRequests';
import type { SettleReply, SettleRequest, ShareReply, ShareRequest } from '../../../shared/orders/settle';
import { api, factsOf, type Reply } from '../../app/api';
import { mayBeBooked, RECORDED_BEFORE } from '../../app/attempts';
import { notifier } from '../../app/NotifyProvider';
import { useCurrentCashier } from '../../app/session/CashierProvider';
import { tellFailure } from '../../app/tellFailure';
import { withTillNotTold } from '../../app/tillNotTold';
import { useAttempts, useSubmit } from '../../app/useSubmit';
import { useLang } from '../../i18n/language';
import { useCartActions } from '../../till/cart/useCart';
import { ANSWER_WITHIN, billPath, fetchBill } from '../../till/table/billRequests';
import { formatMoney } from '../../ui/format';
import type { GuestBill } from './billSplit';
import { billDiscountOf, type SettleFigures } from './figures';
import { forgetSplit } from './keptSplits';
import { announceSettled, type Closing, printGuestBill } from './settleReceipts';

export type SettleHost = {
  order: Bill;
  /** The bill's name in titles and notices. */
  displayName: string;
  /** The bill is closed, here or on another device. */
  onSettled: () => void;
  /** The bill as it stands now: with a share that was paid, or after another device has changed it. */
  onChanged: (order: Bill) => void;
};

type Refused = Extract<Reply, { ok: false }>;

type Dialog = {
  /** The bill has changed. */
  startOver: () => void;
  /** What was typed as a discount is on the bill now. */
  emptyDiscount: () => void;
};

/** Takes the money of an open bill, at once or guest by guest. */
export function useSettle(host: SettleHost, figures: SettleFigures, { startOver, emptyDiscount }: Dialog) {
  const { order, displayName: name, onSettled, onChanged } = host;
  const { t } = useLang();
  const { notify } = notifier();
  const { forgetOrder } = useCartActions();
  const cashierId = useCurrentCashier()?.id;
  const attempts = useAttempts();
  const [payingBill, setPayingBill] = useState<number | null>(null);
  /** Attempts that the server may have booked without saying so. */
  const unanswered = useRef<{ closing: Closing; tip: number }[]>([]).current;
  const shareInDoubt = useRef(false);

  const { submit: settle, busy } = useSubmit(async (callerId, closing: Closing): Promise<Reply<unknown>> => {
    if (shareInDoubt.current) {
      const stored = await fetchBill(order.id);
      if (!isRestAsShown(stored)) return stored;
    }
    const reply = await withTillNotTold(headers =>
      api.post<SettleReply, SettleRequest>(
        billPath(order.id, '/settle'),
        requestOf(closing, order, figures),
        {
          as: 'staff',
          callerId,
          headers,
          within: ANSWER_WITHIN,
          failure: t('Failed to settle the order'),
        },
      ),
    );
    if (reply.ok) await finish(closing, reply.data);
    else if (wasSettledUnheard(reply)) await finishUnheard(closing);
    else await refused(reply);
    if (mayBeBooked(reply)) unanswered.push({ closing, tip: figures.tip });
    return reply;
  });

  /** A share that was booked without an answer would be collected a second time with the rest. */
  function isRestAsShown(stored: Reply<Bill>): boolean {
    if (!stored.ok) {
      notify(stored.error, 'error');
      return false;
    }
    shareInDoubt.current = false;
    const paid = numberOf(stored.data.paid_total);
    if (paid === figures.paid) return true;
    onChanged(stored.data);
    startOver();
    tellPaid(stored.data);
    return false;
  }

  function tellPaid({ total, paid_total }: Bill) {
    const facts = { paid: formatMoney(paid_total), rest: formatMoney(total - paid_total) };
    notify(t('{paid} is paid already. Collect only {rest}, and settle again.', facts), 'warning');
  }

  async function finish(closing: Closing, { total, payment_method, jofotara }: SettleReply) {
    // A discount also lowers the service charge, and only the stored order says by how much.
    const stored = figures.discount > 0 ? await fetchBill(order.id) : undefined;
    const bill = stored?.ok
      ? stored.data
      : { ...order, discount_total: order.discount_total + figures.discount };
    const settled = { ...bill, total, payment_method, paid_total: figures.paid };
    announceSettled({ order: settled, name, closing, tip: figures.tip, invoice: jofotara, cashierId });
    close();
  }

  const wasSettledUnheard = (reply: Refused): boolean =>
    [RECORDED_BEFORE, 'repeat_changed'].includes(reply.code) ||
    (unanswered.length > 0 && factsOf(reply, 'order_closed')?.closed_as === 'settled');

  /** An earlier attempt did close the bill. The cashier may have tried another method since; the stored one counts. */
  async function finishUnheard(closing: Closing) {
    const stored = await fetchBill(order.id);
    if (!stored.ok) return notify(stored.error, 'error');
    const tried = [...unanswered, { closing, tip: figures.tip }];
    const booked = tried.find(({ closing }) => closing.method === stored.data.payment_method) ?? tried[0]!;
    announceSettled({
      order: { ...stored.data, paid_total: figures.paid },
      name,
      ...booked,
      invoice: stored.data,
      cashierId,
    });
    close();
  }

  function close() {
    forgetOrder(order.id);
    forgetSplit(order.id);
    onSettled();
  }

  async function refused(reply: Refused) {
    const { code } = reply;
    const changed = factsOf(reply, 'total_changed');
    if (!changed) {
      tellFailure(reply, mayBeBooked(reply));
      if (code === 'order_closed') close();
      return;
    }
    const fresh = await fetchBill(order.id);
    if (fresh.ok) {
      // It may have been stored before the first share without an answer, and would be given twice.
      const isStored = billDiscountOf(fresh.data) > figures.applied + figures.discount - HALF_FILS;
      if (figures.discount > 0 && isStored) emptyDiscount();
      onChanged(fresh.data);
    }
    startOver();
    if (fresh.ok && numberOf(fresh.data.paid_total) !== figures.paid) return tellPaid(fresh.data);
    const total = formatMoney(changed.total);
    notify(
      t('The bill changed on another device — the new total is {total}. Review it and settle again.', {
        total,
      }),
      'warning',
    );
  }

  /** The last share closes the bill, and that is a settle. */
  async function payShare(bill: GuestBill) {
    const { idx, amount, method } = bill;
    if (busy || payingBill !== null) return;
    if (!fallsShort(amount, figures.remaining))
      return settle({ parts: [{ method, amount: figures.remaining }] });
    setPayingBill(idx);
    const isOther = shareInDoubt.current && !attempts.isInDoubt(nameOf(bill));
    if (!isOther || isRestAsShown(await fetchBill(order.id))) {
      const discounted = figures.discount > 0 ? await storeDiscount() : order;
      if (discounted) await takeShare(bill, discounted);
    }
    setPayingBill(null);
  }

  /**
   * The first guest's money must not leave with a discount that nobody approved. Gives the bill with it, unless the
   * shares are others than the cashier has read out.
   */
  async function storeDiscount(): Promise<Bill | undefined> {
    const discount_amount = r3(figures.applied + figures.discount);
    const stored = await api.post<BillDiscountReply, BillDiscountRequest>(
      billPath(order.id, '/discount'),
      { discount_amount, expected_total: numberOf(order.total) },
      { as: 'staff', within: ANSWER_WITHIN, failure: t('Failed to apply the discount.') },
    );
    const reply = stored.ok ? await fetchBill(order.id) : stored;
    if (!reply.ok) {
      await refused(reply);
      return undefined;
    }
    emptyDiscount();
    onChanged(reply.data);
    if (Math.abs(reply.data.total - figures.total) <= HALF_FILS) return reply.data;
    const total = formatMoney(reply.data.total);
    notify(t('With the discount the bill is {total}. Collect the shares from that.', { total }), 'warning');
    return undefined;
  }

  async function takeShare(bill: GuestBill, on: Bill) {
    const { idx, amount, method } = bill;
    const paid_for = { bill: idx, units: bill.units };
    const reply = await attempts.send(nameOf(bill), client_payment_id =>
      api.post<ShareReply, ShareRequest>(
        billPath(order.id, '/payments'),
        {
          amount,
          method,
          client_payment_id,
          expected_total: on.total,
          expected_paid: on.paid_total,
          paid_for,
        },
        { as: 'staff', within: ANSWER_WITHIN, failure: t('Failed to take the payment') },
      ),
    );
    if (mayBeBooked(reply)) shareInDoubt.current = true;
    if (reply.ok) tookShare(bill, on, reply.data);
    else {
      const rest = factsOf(reply, 'final_share_use_settle');
      if (!rest || on !== order) await refused(reply);
      else await settle({ parts: [{ method, amount: r3(rest.remaining) || figures.remaining }] });
    }
  }

  function tookShare(bill: GuestBill, on: Bill, { paid_total }: ShareReply) {
    const { idx, amount, method, units } = bill;
    const share = { amount, method, paid_for: { bill: idx, units } };
    onChanged({ ...on, paid_total, paid_shares: [...(on.paid_shares ?? []), share] });
    const total = formatMoney(figures.total - paid_total);
    notify(t('Bill {n} paid — {total} remaining', { n: idx + 1, total }), 'success');
    printGuestBill(on, name, { ...bill, paid: true }, true);
  }

  return { settle, busy, payShare, payingBill };
}

/** The same once more is the same share. */
const nameOf = ({ idx, amount, method }: GuestBill): string => JSON.stringify([idx, amount, method]);

function requestOf(
  { method, parts, toChannel, customer }: Closing,
  order: Bill,
  { discount, tip }: SettleFigures,
): SettleRequest {
  return {
    ...(toChannel ? { charge_to_channel: true } : parts ? { payments: parts } : { payment_method: method }),
    ...(customer && { customer_id: customer.id }),
    // Without the discount: the server compares before it takes it off.
    expected_total: numberOf(order.total),
    expected_paid: numberOf(order.paid_total),
    ...(discount > 0 && { discount_amount: discount }),
    ...(tip > 0 && { tip_amount: tip, tip_method: method }),
  };
}

import { useState } from 'react';
import type { GuestBill } from '../../../shared/orders/billSplit';
import { useAttempts } from '../../app/attempts/useSubmit';
import { useCurrentCashier } from '../../app/session/CashierProvider';
import { useStore } from '../../app/store';
import { useCartActions } from '../../till/cart/useCart';
import { forgetSplit } from './keptSplits';
import type { Closing } from './settleReceipts';
import { createSettling, type OpenBill } from './settling';

/** The settle dialog's buttons: each takes the money of the bill as it is on the screen. */
export function useSettle(shown: Omit<OpenBill, 'cashierId'>) {
  const { forgetOrder } = useCartActions();
  const cashierId = useCurrentCashier()?.id;
  const presses = useAttempts();
  const [settling] = useState(() => createSettling(presses));
  const underWay = useStore(settling.underWay);
  const bill: OpenBill = {
    ...shown,
    cashierId,
    onSettled() {
      forgetOrder(shown.order.id);
      forgetSplit(shown.order.id);
      shown.onSettled();
    },
  };
  return {
    settle: (closing: Closing) => settling.settle(bill, closing),
    payShare: (guest: GuestBill) => settling.payShare(bill, guest),
    busy: underWay === 'rest',
    payingBill: typeof underWay === 'number' ? underWay : null,
  };
}

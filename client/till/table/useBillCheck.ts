import { useCallback } from 'react';
import { isBillOpen } from '../../../shared/orders/storedOrder';
import { notifier } from '../../app/NotifyProvider';
import { translate as t } from '../../i18n/language';
import { markSentLines, withBill } from '../cart/activeTable';
import { useCartActions } from '../cart/useCart';
import { fetchBill } from './billRequests';

/** Brings the cart to the bill as the server has it, and leaves a bill that was closed on another device. */
export function useBillCheck() {
  const { freeze, changeBill, forgetOrder } = useCartActions();
  return useCallback(
    async (orderId: string) => {
      const before = freeze().sentLines;
      const reply = await fetchBill(orderId);
      const { activeTable: table, roundLocked, sentLines } = freeze();
      // What the cashier has done to the bill meanwhile is not in this answer.
      if (table?.orderId !== orderId || roundLocked || sentLines !== before) return;
      if (reply.ok && isBillOpen(reply.data)) {
        return changeBill(orderId, withBill(table, reply.data), () => markSentLines(reply.data));
      }
      if (!reply.ok && reply.status !== 404) return;
      forgetOrder(orderId);
      const text =
        table.kind === 'pickup'
          ? t('The order was closed — the cart was cleared.')
          : t('Table {name} was closed — the cart was cleared.', { name: table.tableName });
      notifier().notify(text, 'info');
    },
    [freeze, changeBill, forgetOrder],
  );
}

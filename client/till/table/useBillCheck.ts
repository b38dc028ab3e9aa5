import { useCallback } from 'react';
import { isBillOpen } from '../../../shared/orders/standing';
import { notifier } from '../../app/notifier';
import { translate as t } from '../../i18n/language';
import type { ActiveTable } from '../cart/activeTable';
import { useCartActions } from '../cart/useCart';
import { fetchBill } from './billRequests';

/** Brings the cart to the bill as the server has it, and leaves a bill that was closed on another device. */
export function useBillCheck() {
  const { freeze, takeBill, forgetOrder } = useCartActions();
  return useCallback(
    async (orderId: string) => {
      const before = freeze().bill;
      const reply = await fetchBill(orderId);
      const { activeTable: table, roundLocked, bill } = freeze();
      // What the cashier has done to the bill meanwhile is not in this answer.
      if (table?.orderId !== orderId || roundLocked || bill !== before) return;
      if (reply.ok && isBillOpen(reply.data)) return takeBill(reply.data);
      if (!reply.ok && reply.status !== 404) return;
      forgetOrder(orderId);
      notifier().notify(closedText(table, freeze().items.length > 0), 'info');
    },
    [freeze, takeBill, forgetOrder],
  );
}

function closedText({ kind, tableName: name }: ActiveTable, hasUnsent: boolean): string {
  if (kind === 'pickup') {
    return hasUnsent
      ? t('The order was closed. What was not sent is still in the cart.')
      : t('The order was closed — the cart was cleared.');
  }
  return hasUnsent
    ? t('Table {name} was closed. What was not sent is still in the cart.', { name })
    : t('Table {name} was closed — the cart was cleared.', { name });
}

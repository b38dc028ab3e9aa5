import { useState } from 'react';
import { numberOf } from '../../../shared/money/fils';
import type { Discount } from '../../../shared/money/lines';
import type { Reply } from '../../app/api';
import { useAttempts } from '../../app/attempts/useSubmit';
import { useCashier } from '../../app/session/CashierProvider';
import { type ActiveTable, type SentLine, withoutSentLine } from '../cart/activeTable';
import { useCartActions } from '../cart/useCart';
import {
  type BillLine,
  confirmRemoval,
  discountLine,
  linesInDoubt,
  removalOf,
  removeLine,
} from './billRequests';
import { kitchenLabelOf } from './round';
import { useBillCheck } from './useBillCheck';
import { useLineApprovals } from './useLineApprovals';

/** Takes a line off the active table's bill, or gives a discount on it; one at a time. */
export function useSentLines(table: ActiveTable) {
  const { cashier } = useCashier();
  const { changeBill, freeze } = useCartActions();
  const attempts = useAttempts();
  const checkBill = useBillCheck();
  const [busy, setBusy] = useState(false);
  const isPickup = table.kind === 'pickup';
  const { removal, discounting } = useLineApprovals(isPickup);
  const { orderId, tableName } = table;

  /** Either change makes a printed bill wrong, so the server takes its mark away. */
  async function change<T extends { total: number }>(
    line: SentLine,
    request: (target: BillLine) => Promise<Reply<T>>,
    edit: (lines: SentLine[], answer: T) => SentLine[],
  ) {
    if (!orderId) return;
    setBusy(true);
    const reply = await request({ orderId, index: line.sentIndex, line });
    if (reply.ok) {
      const { data } = reply;
      changeBill(orderId, { existingTotal: numberOf(data.total), billPrinted: false }, lines =>
        edit(lines, data),
      );
    } else if (linesInDoubt(reply)) await checkBill(orderId);
    setBusy(false);
  }

  async function remove(line: SentLine) {
    if (orderId && freeze().sentLines.length === 1) {
      const { isPartlyPaid } = await import('./shares/partlyPaid');
      if (await isPartlyPaid(orderId)) return;
    }
    if (!(await confirmRemoval(line, tableName, isPickup))) return;
    const slip = { tableName, isPickup, tableLabel: kitchenLabelOf(table), cashierName: cashier?.name };
    await removal.approve(headers =>
      change(
        line,
        target => {
          const lines = freeze().sentLines;
          return attempts.send(removalOf(target, lines), callerId =>
            removeLine(target, { lines, ...slip, headers, callerId }),
          );
        },
        lines => withoutSentLine(lines, line),
      ),
    );
  }

  function discount(line: SentLine, given: Discount) {
    return discounting.approve(headers =>
      change(
        line,
        target => discountLine(target, given, headers),
        // The server cuts a discount to what the line costs.
        (lines, { line: { lineDiscount } }) =>
          lines.map(other => (other.cartKey === line.cartKey ? { ...other, lineDiscount } : other)),
      ),
    );
  }

  return { remove, discount, busy };
}

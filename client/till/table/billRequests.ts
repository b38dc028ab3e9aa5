import type { Discount } from '../../../shared/money/lines';
import type { Bill } from '../../../shared/orders/bill';
import type {
  LineDiscountReply,
  LineDiscountRequest,
  LineRemovalReply,
  SentLineRequest,
} from '../../../shared/orders/billRequests';
import { isFired } from '../../../shared/orders/courses';
import type { PaperLine } from '../../../shared/orders/kitchenLines';
import type { OrderLine } from '../../../shared/orders/lines';
import { lineAsShown, linesLike, quantityOf } from '../../../shared/orders/sentLines';
import { api, type Reply } from '../../app/api';
import { afterSilence } from '../../app/attempts/afterSilence';
import { mayBeBooked, RECORDED_BEFORE } from '../../app/attempts/attempts';
import { tellFailure } from '../../app/attempts/tellFailure';
import { notifier } from '../../app/notifier';
import { lineText } from '../../app/shop/lineText';
import { translate as t } from '../../i18n/language';
import { printInKitchen } from '../../printing/printSale';
import { formatQty } from '../../ui/format';

/** What the till's cart and the floor's sheet both ask of an open bill. Each tells the cashier how it went. */

export const ANSWER_WITHIN = 20_000;

export const billPath = (orderId: string, action = ''): string =>
  `/api/orders/${encodeURIComponent(orderId)}${action}`;

export const fetchBill = (orderId: string, failure?: string): Promise<Reply<Bill>> =>
  api.get<Bill>(billPath(orderId), { fresh: true, within: ANSWER_WITHIN, failure });

/** A line of a bill, with its place there. */
export type BillLine = { orderId: string; index: number; line: OrderLine };
export type Headers = Record<string, string>;

/** The line that is meant, as its screen shows it. */
export const sentLine = ({ index, line }: BillLine): SentLineRequest => ({
  line_index: index,
  expect_line: lineAsShown(line),
  quantity: quantityOf(line),
});

export async function changeLine<T, Request extends SentLineRequest>(
  action: 'remove' | 'discount' | 'move',
  orderId: string,
  request: Request,
  options: { headers: Headers; failure: string; callerId?: string },
): Promise<Reply<T>> {
  const reply = await api.post<T, Request>(billPath(orderId, `/items/${action}`), request, options);
  if (reply.ok) return reply;
  const changed = t('The order changed on another device — reopen the table and try again.');
  tellFailure(reply.code === 'line_changed' ? { ...reply, error: changed } : reply);
  return reply;
}

/** After this reply the lines on the screen may not be the bill's: a second try could hit the next one. */
export const linesInDoubt = (reply: Reply): boolean =>
  mayBeBooked(reply) || (!reply.ok && ['line_changed', 'order_closed', RECORDED_BEFORE].includes(reply.code));

/** `place` is the table, or what a pickup order is called. */
export function confirmRemoval(
  { quantity, name = '' }: OrderLine,
  place: string,
  isPickup = false,
): Promise<boolean> {
  const removed = { qty: formatQty(quantity), name };
  const text = isPickup
    ? t('Remove {qty} × {name} from order {order}? Its materials return to stock and the kitchen is told.', {
        ...removed,
        order: place,
      })
    : t('Remove {qty} × {name} from table {table}? Its materials return to stock and the kitchen is told.', {
        ...removed,
        table: place,
      });
  const title = isPickup ? t('Remove from the order') : t('Remove from table');
  return notifier().confirm(text, { title, confirmText: t('Remove'), danger: true });
}

type Removal = {
  /** All that the bill has, as its screen shows it. */
  lines: OrderLine[];
  tableName: string;
  isPickup?: boolean;
  tableLabel: string;
  cashierName?: string;
  headers: Headers;
  callerId: string;
};

/** Names the removal for `useAttempts`. A like line that has moved up into the same place is another one. */
export const removalOf = ({ index, line }: BillLine, lines: unknown[]): string =>
  JSON.stringify([index, lines.length, lineAsShown(line)]);

/** The guests may have moved meanwhile: where the reply names their table, that is what the kitchen reads. */
export async function removeLine(
  target: BillLine,
  { lines, tableName, isPickup, tableLabel, cashierName, headers, callerId }: Removal,
) {
  const reply = await changeLine<LineRemovalReply, SentLineRequest>(
    'remove',
    target.orderId,
    sentLine(target),
    { headers, callerId, failure: t('Failed to remove the item.') },
  );
  /** Once for each removal, however often its answer got lost. */
  function tellKitchen(bill: Pick<Bill, 'order_seq' | 'table_name'>, items: PaperLine[] = [target.line]) {
    if (toldRemovals.has(callerId)) return;
    toldRemovals.add(callerId);
    printCancelSlip({
      orderId: target.orderId,
      orderSeq: bill.order_seq,
      items,
      cashierName,
      tableLabel: bill.table_name ? t('Table {name}', { name: bill.table_name }) : tableLabel,
    });
  }
  if (reply.ok) {
    const { orderSeq, table_name, on_paper, duplicate } = reply.data;
    const name = table_name || tableName;
    const text = isPickup
      ? t('Removed from order {name}.', { name })
      : t('Removed from table {name}.', { name });
    notifier().notify(text, 'success');
    const removed = duplicate ? target.line : reply.data.removed;
    tellKitchen({ order_seq: orderSeq, table_name }, on_paper ?? [removed]);
  } else if (mayBeBooked(reply) || reply.code === RECORDED_BEFORE) {
    // The dish may be off the bill, and nobody else would tell the cook.
    billAfterSilence(target.orderId).then(bill => {
      if (bill && hasFewer(bill.items, lines, target.line)) tellKitchen(bill);
    });
  }
  return reply;
}

const toldRemovals = new Set<string>();

/** Another like it may still be on the bill. */
function hasFewer(now: OrderLine[], before: OrderLine[], line: OrderLine): boolean {
  const shown = lineAsShown(line);
  return linesLike(now, shown).length < linesLike(before, shown).length;
}

/** The bill as it is after a change whose answer got lost; undefined when the server stays silent. */
export const billAfterSilence = (orderId: string): Promise<Bill | undefined> =>
  afterSilence(async () => {
    const reply = await fetchBill(orderId);
    return reply.ok ? reply.data : undefined;
  });

/** A value of 0 takes the line's discount away. */
export async function discountLine(target: BillLine, discount: Discount, headers: Headers) {
  const failure = t('Failed to apply the discount.');
  const reply = await changeLine<LineDiscountReply, LineDiscountRequest>(
    'discount',
    target.orderId,
    { ...sentLine(target), discount },
    { headers, failure },
  );
  const name = lineText(target.line.name);
  const text =
    discount.value > 0
      ? t('Discount applied to {name}.', { name })
      : t('Discount removed from {name}.', { name });
  if (reply.ok) notifier().notify(text, 'success');
  return reply;
}

type CancelledLines = {
  orderId: string;
  orderSeq: number | null;
  /** What is not to be cooked any more. */
  items: PaperLine[];
  cashierName?: string;
  /** "Table 12", or whose order it was. */
  tableLabel?: string;
};

/** The kitchen has never heard of a course that is still held, so it gets no slip for it. */
export const printCancelSlip = ({ items, ...order }: CancelledLines): Promise<void> =>
  printInKitchen({ ...order, items: items.filter(isFired), cancelled: true });

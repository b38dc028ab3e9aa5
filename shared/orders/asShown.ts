import { fnv1a } from '../fnv1a';
import { numberOf } from '../money/fils';
import type { OrderLine } from './lines';
import { lineKeys } from './sentLines';

/** What a page shows of an order when somebody decides to change it. */
export type ShownOrder = {
  total: number;
  payment_status: string | null;
  payment_method?: string | null;
  /** The lines, or their mark where a list does not carry them. */
  items: (OrderLine | null)[] | string;
};

/** Sent with an edit, a return or a cancel; the server refuses it where the order is another by now. */
export type ExpectedOrder = {
  expected_total: number;
  expected_payment: string;
  expected_lines: string;
};

export const asShown = ({ total, items, ...payment }: ShownOrder): ExpectedOrder => ({
  expected_total: total,
  expected_payment: paymentState(payment),
  expected_lines: typeof items === 'string' ? items : linesMark(items),
});

/** Never empty: an open bill has no method yet, and becomes another order when somebody owes it. */
export const paymentState = ({
  payment_status,
  payment_method,
}: Pick<ShownOrder, 'payment_status' | 'payment_method'>): string =>
  `${payment_status || 'unpaid'}:${payment_method?.trim() || ''}`;

/**
 * A short text that changes with what the lines sell; a request's address has no room for a long bill. Stamps, such
 * as a dish that was sent, leave it alone.
 */
export function linesMark(lines: (OrderLine | null)[]): string {
  const sold = lines.filter(line => line !== null);
  const keys = lineKeys(sold);
  const marks = sold.map(({ quantity, lineDiscount }, at) => [
    keys[at],
    numberOf(quantity),
    lineDiscount ? [lineDiscount.type, numberOf(lineDiscount.value)] : null,
  ]);
  return `${sold.length}-${fnv1a(JSON.stringify(marks))}`;
}

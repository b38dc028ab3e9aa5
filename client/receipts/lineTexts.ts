import { numberOf } from '../../shared/money/fils';
import { lineDiscountOf, lineGrossOf } from '../../shared/money/lines';
import type { ReceiptData, ReceiptLine } from './receiptData';

/** What the customer pays for a line. */
export const lineAmount = (line: ReceiptLine): number => lineGrossOf(line) - lineDiscountOf(line);

/** The options that a receipt names, with what each adds to the line. Free ones are for the kitchen. */
export function printedOptions({ modifiers, quantity }: ReceiptLine, showNotes: ReceiptData['showNotes']) {
  return (modifiers ?? [])
    .filter(({ group_type }) => showNotes || group_type !== 'quick')
    .map(({ option_name, price }) => ({ name: option_name ?? '', adds: numberOf(price) * quantity }));
}

import { HALF_FILS, r3 } from '../../../../shared/money/fils';
import { readNumber } from '../../../ui/typed';

const NOTES = [1, 5, 10, 20, 50];
const MOST_OFFERED = 4;

/** What customers hand over for such a total: the exact amount first, then the notes that cover it. */
export const quickAmounts = (total: number): number[] =>
  [r3(total), ...NOTES.filter(note => note > r3(total))].slice(0, MOST_OFFERED);

/** Nothing while there is no amount to be read. */
export function parseAmountInput(text: string): number | undefined {
  const amount = readNumber(text);
  return amount !== null && amount >= 0 ? amount : undefined;
}

/** What goes back to the customer, or is still missing. Less than half a fils is neither. */
export function changeOf(received: number, total: number): { amount: number; short: boolean } {
  const difference = received - total;
  return { amount: r3(Math.abs(difference)), short: difference < -HALF_FILS };
}

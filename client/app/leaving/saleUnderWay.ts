import { formatMoney } from '../../ui/format';

let read: () => number | null = () => null;

/** The till says what the cart comes to; null for an empty one. The cart lives in the page alone. */
export function setSaleUnderWay(total: typeof read): void {
  read = total;
}

/** What would be lost if the program ended now, as an amount; undefined when nothing is being rung up. */
export function saleUnderWay(): string | undefined {
  const total = read();
  return total === null ? undefined : formatMoney(total);
}

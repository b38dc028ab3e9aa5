import { formatAmount } from '../ui/format';
import { moneyText, numberText } from '../ui/typed';

/** A price with its fils, and with more where it has more: a gram may cost 0.00075. */
export function priceText(price: number): string {
  const exact = numberText(price);
  return /\.\d{4}/.test(exact) ? exact : moneyText(price);
}

/** For reading: fils, except where they would make different prices look alike. */
export const formatUnitPrice = (price: number): string =>
  price < 0.1 ? priceText(price) : formatAmount(price);

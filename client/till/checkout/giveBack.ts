import { r3 } from '../../../shared/money/fils';
import { phrase } from '../../i18n/language';
import type { ExchangeCredit } from '../cart/exchangeCredit';
import type { CartView } from '../cart/view';

export type GiveBack = Pick<ExchangeCredit, 'amount' | 'method'>;

/** How money goes back to a customer, for `t(…)`. */
export function giveBackLabel(method: string): string {
  if (method === 'Card') return phrase('Give back to the card');
  return method === 'Wallet' ? phrase('Give back to the wallet') : phrase('Give back in cash');
}

/**
 * What of an exchange's credit is still the customer's once the new goods are paid. It counts only where its own
 * method alone pays; in cash the rest is part of the change.
 */
export function stillToGiveBack(
  { exchangeCredit, chargeTotal }: Pick<CartView, 'exchangeCredit' | 'chargeTotal'>,
  paidBy: string,
): GiveBack | null {
  if (exchangeCredit?.method !== paidBy) return exchangeCredit;
  const amount = r3(exchangeCredit.amount - chargeTotal);
  return paidBy !== 'Cash' && amount > 0 ? { ...exchangeCredit, amount } : null;
}

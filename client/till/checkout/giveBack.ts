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

type Exchange = Pick<CartView, 'exchangeCredit' | 'chargeTotal'>;

/**
 * What an exchange's credit pays of the new goods, and what is due then; below 0 it is the customer's. It counts only
 * where its own method alone pays.
 */
export function exchangeOf({ exchangeCredit, chargeTotal }: Exchange, paidBy: string | null) {
  const counts = exchangeCredit?.method === paidBy;
  return { counts, due: r3(chargeTotal - (counts ? exchangeCredit.amount : 0)) };
}

/** What of the credit is still the customer's once the new goods are paid; in cash it is part of the change. */
export function stillToGiveBack(sold: Exchange, paidBy: string): GiveBack | null {
  const { exchangeCredit } = sold;
  const { counts, due } = exchangeOf(sold, paidBy);
  if (!counts || !exchangeCredit) return exchangeCredit;
  return paidBy !== 'Cash' && due < 0 ? { ...exchangeCredit, amount: -due } : null;
}

/** What is left for either side before they are paid, and its label for `t(…)`. */
export function exchangeRest(credit: GiveBack, { counts, due }: ReturnType<typeof exchangeOf>) {
  if (!counts) return { label: giveBackLabel(credit.method), amount: credit.amount };
  return { label: due >= 0 ? phrase('Customer owes') : phrase('Refund to customer'), amount: Math.abs(due) };
}

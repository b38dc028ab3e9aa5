import { notifier } from '../../app/notifier';
import { translate } from '../../i18n/language';
import { formatMoney } from '../../ui/format';
import type { CartView } from '../cart/view';
import { giveBackLabel } from './giveBack';

/** Where no sale at the till shows it. */
export function tellGiveBack(sale: Partial<Pick<CartView, 'exchangeCredit'>> | null): void {
  const credit = sale?.exchangeCredit;
  if (!credit) return;
  notifier().notify(formatMoney(credit.amount), 'warning', translate(giveBackLabel(credit.method)));
}

/** Without goods it cannot be held, so that another sale in its place would take the credit or lose it. Says so. */
export function mustFinishExchange({ exchangeCredit, items }: CartView): boolean {
  const isWaiting = exchangeCredit !== null && items.length === 0;
  if (isWaiting) {
    const text = translate(
      'Finish the exchange first: scan what the customer takes, or close the return credit.',
    );
    notifier().notify(text, 'warning');
  }
  return isWaiting;
}

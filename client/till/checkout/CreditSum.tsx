import { useLang } from '../../i18n/language';
import { Money } from '../../ui/Figures';
import { useCart } from '../cart/useCart';
import { giveBackLabel } from './giveBack';

/** In an exchange: what the returned goods pay of the sale, and what is left for either side. */
export function CreditSum({ paidBy = '' }: { paidBy?: string }) {
  const { t } = useLang();
  const credit = useCart(cart => cart.exchangeCredit);
  const total = useCart(cart => cart.chargeTotal);
  if (!credit) return null;
  if (paidBy !== credit.method) {
    return (
      <dl className="tv-credit-due">
        <dt>{t(giveBackLabel(credit.method))}</dt>
        <dd>
          <Money value={credit.amount} />
        </dd>
      </dl>
    );
  }
  const due = total - credit.amount;
  return (
    <dl className="tv-credit-due">
      <dt>{t('Return credit')}</dt>
      <dd>
        <Money value={-credit.amount} />
      </dd>
      <dt>{due >= 0 ? t('Customer owes') : t('Refund to customer')}</dt>
      <dd>
        <Money value={Math.abs(due)} />
      </dd>
    </dl>
  );
}

import { X } from 'lucide-react';
import { useLang } from '../../i18n/language';
import { IconButton } from '../../ui/Button';
import { Money } from '../../ui/Figures';
import { ltr } from '../../ui/format';
import { useCart } from '../cart/useCart';
import { clearExchangeCredit, type ExchangeCredit, useExchangeCredit } from './exchangeCredit';

/** What the customer brought back counts against what they take instead. The cashier settles the difference. */
export function ReturnCreditBanner() {
  const credit = useExchangeCredit();
  return credit && <Banner credit={credit} />;
}

function Banner({ credit }: { credit: ExchangeCredit }) {
  const { t } = useLang();
  const total = useCart(cart => cart.chargeTotal);
  const owed = total - credit.amount;
  const minutes = Math.max(0, Math.floor((Date.now() - credit.createdAt) / 60_000));
  return (
    <div className="tv-credit" role="status">
      <p>
        <b>{t('Return credit — {no}', { no: ltr(`#${credit.orderRef}`) })}</b>
        {minutes > 0 && <span className="tv-quiet">{t('{n} min ago', { n: minutes })}</span>}
        <Money value={credit.amount} className="ms-auto" />
        <IconButton icon={X} label={t('Finish')} onClick={clearExchangeCredit} />
      </p>
      <p className="tv-credit-sum">
        <b>{owed >= 0 ? t('Customer owes') : t('Refund to customer')}</b>
        <Money value={Math.abs(owed)} className="ms-auto" />
      </p>
      <small>{t('Deducted manually at payment — does not change the bill total.')}</small>
    </div>
  );
}

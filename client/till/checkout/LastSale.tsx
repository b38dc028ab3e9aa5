import { CircleCheck, X } from 'lucide-react';
import { useLang } from '../../app/language';
import { useStore } from '../../app/store';
import { IconButton } from '../../ui/Button';
import { Money } from '../../ui/Figures';
import { ltr } from '../../ui/format';
import { Icon } from '../../ui/Icon';
import { changeOf } from './money/cash';
import { forgetLastSale, paying } from './paying/paySale';
import { paymentMethodLabel } from './paymentMethods';

/** What the last customer gets back stays in sight, also while the next one is being served. */
export function LastSaleStrip() {
  const { t } = useLang();
  const { lastSale } = useStore(paying);
  if (!lastSale) return null;
  const { orderRef, sale } = lastSale;
  const { method, parts, cashReceived } = sale.payment;
  const change = cashReceived === undefined ? null : changeOf(cashReceived, sale.sold.chargeTotal);
  return (
    <div className="tv-last-sale" role="status">
      <Icon of={CircleCheck} />
      <span>
        {t('Order {no}', { no: ltr(`#${orderRef}`) })}
        <small>{parts ? t('Mixed') : method ? paymentMethodLabel(method, t) : t('Not paid yet')}</small>
      </span>
      {change && !change.short ? (
        <>
          <b className="ms-auto">{t('Change')}</b>
          <Money value={change.amount} />
        </>
      ) : (
        <Money className="ms-auto" value={sale.sold.chargeTotal} />
      )}
      <IconButton icon={X} label={t('Close')} onClick={forgetLastSale} />
    </div>
  );
}

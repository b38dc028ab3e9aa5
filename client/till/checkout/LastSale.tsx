import { CircleCheck, ClipboardList, X } from 'lucide-react';
import { useNavigate } from 'react-router';
import { paymentMethodLabel } from '../../app/paymentMethods';
import { useCashier } from '../../app/session/CashierProvider';
import { useStore } from '../../app/store';
import { useLang } from '../../i18n/language';
import { IconButton } from '../../ui/Button';
import { classes } from '../../ui/classes';
import { Money } from '../../ui/Figures';
import { ltr } from '../../ui/format';
import { Icon } from '../../ui/Icon';
import { isPlatformChannel } from '../cart/channels';
import { useCart } from '../cart/useCart';
import { changeOf } from './money/cash';
import { forgetLastSale, paying } from './paying/paySale';

export function useLastSale() {
  const { cashier } = useCashier();
  const { lastSale } = useStore(paying);
  return lastSale?.sale.cashier?.id === cashier?.id ? lastSale : null;
}

/** What the last customer gets back stays in sight, also while the next one is being served. */
export function LastSale() {
  const { t } = useLang();
  const navigate = useNavigate();
  const lastSale = useLastSale();
  const isEmpty = useCart(cart => cart.items.length === 0);
  if (!lastSale) return null;
  const { orderRef, sale } = lastSale;
  const { method, parts, cashReceived } = sale.payment;
  const change = cashReceived === undefined ? null : changeOf(cashReceived, sale.sold.chargeTotal);
  const givesChange = change !== null && !change.short && change.amount > 0;
  if (!isEmpty && !givesChange) return null;
  return (
    <div className={classes('tv-last-sale', !isEmpty && 'tv-last-sale-aside')} role="status">
      <Icon of={CircleCheck} />
      <span>
        <b>{givesChange ? t('Change') : t('Registered')}</b>
        <small>
          {t('Order {no}', { no: ltr(`#${orderRef}`) })}
          <span> · {parts ? t('Mixed') : method ? paymentMethodLabel(method, t) : t('Not paid yet')}</span>
        </small>
      </span>
      <Money value={givesChange ? change.amount : sale.sold.chargeTotal} />
      {!parts && !method && !isPlatformChannel(sale.sold.selectedChannel) && (
        <IconButton icon={ClipboardList} label={t('Open Orders')} onClick={() => navigate('/pending')} />
      )}
      <IconButton icon={X} label={t('Close')} onClick={forgetLastSale} />
    </div>
  );
}

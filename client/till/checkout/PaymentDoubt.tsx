import { useStore } from '../../app/store';
import { useLang } from '../../i18n/language';
import { Note } from '../../ui/States';
import { useCart } from '../cart/useCart';
import { paying } from './paying/paySale';

/** Stays as long as nobody knows whether the sale in the cart is booked. */
export function PaymentDoubt() {
  const { t } = useLang();
  const { stage, inDoubt } = useStore(paying);
  const id = useCart(cart => cart.clientOrderId);
  if (stage === 'searching') {
    return (
      <Note className="my-2">{t('The answer got lost. Checking whether the sale was registered…')}</Note>
    );
  }
  if (inDoubt !== id) return null;
  return (
    <Note tone="warn" className="my-2">
      {t('It is not known whether this sale was registered. Press Pay again: it is never registered twice.')}
    </Note>
  );
}

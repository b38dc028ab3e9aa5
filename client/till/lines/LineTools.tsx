import { MessageSquareText, Percent, SlidersHorizontal, Trash2 } from 'lucide-react';
import { useDeferredValue } from 'react';
import { useLang } from '../../app/language';
import { notifier } from '../../app/NotifyProvider';
import { posBehaviorSettings } from '../../app/useBusinessType';
import { Badge } from '../../ui/Badge';
import { IconButton } from '../../ui/Button';
import { formatAmount } from '../../ui/format';
import type { CartLine } from '../cart/line';
import { useCart, useCartActions } from '../cart/useCart';
import { QuantityStepper } from './QuantityStepper';

type Props = {
  line: CartLine;
  /** Missing where there is nothing to choose. */
  onEdit: (() => void) | undefined;
  onNote: () => void;
  onDiscount: () => void;
};

/** How much of it there is, and what can be done with it. */
export function LineTools({ line, onEdit, onNote, onDiscount }: Props) {
  const { t } = useLang();
  const cart = useCartActions();
  const lock = useCartLock();
  const remove = lock ?? (() => cart.removeFromCart(line.cartKey));
  // After a tap the line itself comes first, and its buttons a moment later.
  const settled = useDeferredValue(true, false);

  return (
    <div className="tv-cartline-tools">
      {line.weighed ? (
        <Badge>
          <WeightOf line={line} />
        </Badge>
      ) : settled ? (
        <QuantityStepper
          quantity={line.quantity}
          onChange={quantity => cart.updateQuantity(line.cartKey, quantity)}
          onBelowOne={remove}
        />
      ) : (
        <b className="tv-stepper">{line.quantity}</b>
      )}
      {settled && (
        <>
          {onEdit && <IconButton icon={SlidersHorizontal} label={t('Edit options')} onClick={onEdit} />}
          <IconButton
            icon={MessageSquareText}
            label={t('Kitchen note')}
            pressed={Boolean(line.note)}
            onClick={onNote}
          />
          <IconButton
            icon={Percent}
            label={t('Discount')}
            pressed={Boolean(line.lineDiscount)}
            onClick={onDiscount}
          />
          <IconButton
            icon={Trash2}
            label={lock ? t('The cart cannot be emptied') : t('Remove item')}
            className={lock && 'opacity-40'}
            onClick={remove}
          />
        </>
      )}
    </div>
  );
}

/** A piece that came with its price has no weight. */
function WeightOf({ line: { quantity, weighedUnit } }: { line: CartLine }) {
  const { t } = useLang();
  if (!weighedUnit) return t('weighed');
  return weighedUnit === 'kg'
    ? t('{kg} kg', { kg: formatAmount(quantity) })
    : `${formatAmount(quantity)} ${weighedUnit}`;
}

/** In a locked cart the last line stays; instead of removing it, this says why. */
function useCartLock(): (() => void) | undefined {
  const { t } = useLang();
  const { notify } = notifier();
  const { behavior } = posBehaviorSettings();
  const isLocked = useCart(cart => behavior.cartLock && cart.items.length === 1);
  if (!isLocked) return undefined;
  return () =>
    notify(t('Print the order or ask a manager to clear the cart.'), 'info', t('The cart cannot be emptied'));
}

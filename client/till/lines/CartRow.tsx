import { MessageSquareText, Percent, SlidersHorizontal, Trash2 } from 'lucide-react';
import { memo, useDeferredValue, useState } from 'react';
import { lineDiscountOf } from '../../../shared/money/lines';
import { useLang } from '../../app/language';
import { notifier } from '../../app/NotifyProvider';
import { posBehaviorSettings } from '../../app/useBusinessType';
import { Badge } from '../../ui/Badge';
import { IconButton } from '../../ui/Button';
import { Num } from '../../ui/Figures';
import { formatAmount } from '../../ui/format';
import type { CartLine } from '../cart/line';
import { NO_DISCOUNT } from '../cart/sale';
import { useCart, useCartActions } from '../cart/useCart';
import { AmountEditor } from '../checkout/bill/AmountEditor';
import { ModifierDialog } from '../dialogs';
import type { ModifierGroup } from '../options/groups';
import { useModifiers } from '../options/ModifierProvider';
import { categoryColor } from '../products/catalog';
import { LineNote } from './LineNote';
import { LineMoney, LineName, LineOptions } from './LineParts';
import { QuantityStepper } from './QuantityStepper';

/** A line that is still the till's own, with everything that changes it. */
export const CartRow = memo(function CartRow({ line }: { line: CartLine }) {
  const { t } = useLang();
  const cart = useCartActions();
  const key = line.cartKey;
  const { options, edit, close } = useOptionEditing(line);
  const lock = useCartLock();
  const [open, setOpen] = useState<'note' | 'discount' | null>(null);
  const toggle = (panel: 'note' | 'discount') => setOpen(open === panel ? null : panel);
  // After a tap the line itself comes first, and what can be done with it a moment later.
  const settled = useDeferredValue(true, false);
  const remove = lock ?? (() => cart.removeFromCart(key));

  return (
    <li className="tv-cartline">
      <div className="tv-cartline-top">
        <LineName line={line} onEdit={edit} />
        <LineMoney line={line} />
      </div>
      <div className="tv-cartline-tools">
        {line.weighed ? (
          <Badge>
            <WeightOf line={line} />
          </Badge>
        ) : (
          <QuantityStepper
            quantity={line.quantity}
            onChange={quantity => cart.updateQuantity(key, quantity)}
            onBelowOne={remove}
          />
        )}
        {settled && (
          <>
            {edit && <IconButton icon={SlidersHorizontal} label={t('Edit options')} onClick={edit} />}
            <IconButton
              icon={MessageSquareText}
              label={t('Kitchen note')}
              pressed={Boolean(line.note)}
              onClick={() => toggle('note')}
            />
            <IconButton
              icon={Percent}
              label={t('Discount')}
              pressed={Boolean(line.lineDiscount)}
              onClick={() => toggle('discount')}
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
      <LineOptions line={line} />
      {line.note && open !== 'note' && (
        <button type="button" className="tv-cartline-more" onClick={() => setOpen('note')}>
          ✎ <bdi>{line.note}</bdi>
        </button>
      )}
      {open === 'note' && (
        <LineNote
          note={line.note ?? ''}
          onSave={note => cart.setItemNote(key, note)}
          onClose={() => setOpen(null)}
        />
      )}
      {open === 'discount' && (
        <AmountEditor
          label={t('Discount')}
          amount={line.lineDiscount ?? NO_DISCOUNT}
          onApply={discount => cart.setItemDiscount(key, discount)}
        >
          <Num className="tv-ok tv-strong self-center">−{formatAmount(lineDiscountOf(line))}</Num>
        </AmountEditor>
      )}
      {options && (
        <ModifierDialog
          name={line.name}
          image={line.image}
          color={categoryColor(line.category ?? '')}
          basePrice={line.basePrice}
          groups={options}
          chosen={line.modifiers ?? []}
          onCancel={close}
          onConfirm={({ modifiers, price }) => {
            cart.updateItemModifiers(key, modifiers, price);
            close();
          }}
        />
      )}
    </li>
  );
});

/** A piece that came with its price has no weight. */
function WeightOf({ line: { quantity, weighedUnit } }: { line: CartLine }) {
  const { t } = useLang();
  if (!weighedUnit) return t('weighed');
  return weighedUnit === 'kg'
    ? t('{kg} kg', { kg: formatAmount(quantity) })
    : `${formatAmount(quantity)} ${weighedUnit}`;
}

/** `edit` is missing where there is nothing to choose. */
function useOptionEditing({ id, weighed, caseUnit, quickItem }: CartLine) {
  const { hasModifiers, getProductModifiers } = useModifiers();
  const [options, setOptions] = useState<ModifierGroup[] | null>(null);
  const editable = !(weighed || caseUnit || quickItem) && hasModifiers(id);

  async function edit() {
    const groups = await getProductModifiers(id);
    if (groups?.length) setOptions(groups);
  }

  return { options, edit: editable ? edit : undefined, close: () => setOptions(null) };
}

/** In a locked cart the last line stays; instead of removing it, this says why. */
function useCartLock(): (() => void) | undefined {
  const { t } = useLang();
  const { notify } = notifier();
  const { behavior } = posBehaviorSettings();
  const isLast = useCart(cart => cart.items.length === 1);
  if (!behavior.cartLock || !isLast) return undefined;
  return () =>
    notify(t('Print the order or ask a manager to clear the cart.'), 'info', t('The cart cannot be emptied'));
}

import { Minus, Plus } from 'lucide-react';
import { useLang } from '../../app/language';
import { Icon } from '../../ui/Icon';
import { tipProps } from '../../ui/tips';
import { MAX_LINE_QUANTITY } from '../cart/line';
import { CartQuantityInput } from './CartQuantityInput';

type Props = {
  quantity: number;
  onChange: (quantity: number) => void;
  /** What − does at 1; without it 1 is the least. */
  onBelowOne?: () => void;
};

export function QuantityStepper({ quantity, onChange, onBelowOne }: Props) {
  const { t } = useLang();
  const less = () => (quantity > 1 ? onChange(quantity - 1) : onBelowOne?.());
  return (
    <div className="tv-stepper">
      <button
        type="button"
        aria-label={t('Decrease')}
        {...tipProps(t('Decrease'))}
        disabled={quantity <= 1 && !onBelowOne}
        onClick={less}
      >
        <Icon of={Minus} />
      </button>
      <CartQuantityInput quantity={quantity} onCommit={onChange} title={t('Quantity')} />
      <button
        type="button"
        aria-label={t('Increase')}
        {...tipProps(t('Increase'))}
        onClick={() => onChange(Math.min(quantity + 1, MAX_LINE_QUANTITY))}
      >
        <Icon of={Plus} />
      </button>
    </div>
  );
}

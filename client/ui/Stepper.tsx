import { Minus, Plus } from 'lucide-react';
import { useState } from 'react';
import { useLang } from '../app/language';
import { formatQty } from './format';
import { Icon } from './Icon';
import { readNumber } from './typed';

type Props = {
  label: string;
  value: number;
  onChange: (value: number) => void;
  min?: number;
  max?: number;
  step?: number;
  disabled?: boolean;
};

/** A small quantity, changed with a tap on either side or by typing it. */
export function Stepper({ label, value, onChange, min = 0, max = 999_999, step = 1, disabled }: Props) {
  const { t } = useLang();
  const [typed, setTyped] = useState<string | null>(null);

  function set(next: number) {
    const within = Number(Math.min(max, Math.max(min, next)).toFixed(3));
    if (within !== value) onChange(within);
  }

  function take() {
    const number = readNumber(typed ?? '');
    if (number !== null && !Number.isNaN(number)) set(number);
    setTyped(null);
  }

  return (
    <fieldset className="tv-stepper" aria-label={label}>
      <button
        type="button"
        aria-label={t('Decrease')}
        disabled={disabled || value <= min}
        onClick={() => set(value - step)}
      >
        <Icon of={Minus} />
      </button>
      <input
        className="tv-num"
        inputMode="decimal"
        aria-label={label}
        disabled={disabled}
        value={typed ?? formatQty(value)}
        onChange={event => setTyped(event.target.value)}
        onFocus={event => event.target.select()}
        onBlur={take}
        onKeyDown={event => {
          if (event.key !== 'Enter' || typed === null) return;
          event.preventDefault(); // the form around it is saved by the next one
          take();
        }}
      />
      <button
        type="button"
        aria-label={t('Increase')}
        disabled={disabled || value >= max}
        onClick={() => set(value + step)}
      >
        <Icon of={Plus} />
      </button>
    </fieldset>
  );
}

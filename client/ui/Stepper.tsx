import { type ReactNode, useState } from 'react';
import { useLang } from '../i18n/language';
import { formatQty } from './format';
import { tipProps } from './tips';
import { readNumber } from './typed';

type Props = {
  label: string;
  value: number;
  onChange: (value: number) => void;
  min?: number;
  max?: number;
  step?: number;
  /** Pieces: a part of one that is typed changes nothing. */
  whole?: boolean;
  disabled?: boolean;
};

/** A small quantity, changed with a tap on either side or by typing it. */
export function Stepper({
  label,
  value,
  onChange,
  min = 0,
  max = 999_999,
  step = 1,
  whole,
  disabled,
}: Props) {
  const [typed, setTyped] = useState<string | null>(null);

  function set(next: number) {
    const within = Number(Math.min(max, Math.max(min, next)).toFixed(3));
    if (within !== value) onChange(within);
  }

  function take() {
    const number = readNumber(typed ?? '');
    if (number !== null && !Number.isNaN(number) && !(whole && !Number.isInteger(number))) set(number);
    setTyped(null);
  }

  return (
    <fieldset className="contents" aria-label={label} disabled={disabled}>
      <Steps
        onLess={value > min ? () => set(value - step) : undefined}
        onMore={value < max ? () => set(value + step) : undefined}
      >
        <input
          className="tv-num"
          inputMode={whole ? 'numeric' : 'decimal'}
          data-osk={whole ? 'digits' : undefined}
          aria-label={label}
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
      </Steps>
    </fieldset>
  );
}

type StepsProps = { onLess?: () => void; onMore?: () => void; children: ReactNode };

/** A field between − and +. */
export function Steps({ onLess, onMore, children }: StepsProps) {
  const { t } = useLang();
  const step = (label: string, onClick?: () => void) => (
    <button type="button" aria-label={label} {...tipProps(label)} disabled={!onClick} onClick={onClick} />
  );
  return (
    <div className="tv-stepper">
      {step(t('Decrease'), onLess)}
      {children}
      {step(t('Increase'), onMore)}
    </div>
  );
}

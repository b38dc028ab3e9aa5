import { Check, Minus } from 'lucide-react';
import { Checkbox as Radix } from 'radix-ui';
import { type ReactNode, useId } from 'react';
import { Icon } from './Icon';

type Props = {
  label: string;
  /** 'some' when it stands for several, of which only a part is ticked. */
  checked: boolean | 'some';
  onChange: (checked: boolean) => void;
  hideLabel?: boolean;
  hint?: ReactNode;
  disabled?: boolean;
};

export function Checkbox({ label, checked, onChange, hideLabel, hint, disabled }: Props) {
  const id = useId();
  const box = (
    <Radix.Root
      id={id}
      className="tv-check"
      checked={checked === 'some' ? 'indeterminate' : checked}
      disabled={disabled}
      aria-label={hideLabel ? label : undefined}
      aria-describedby={hint ? `${id}-hint` : undefined}
      onCheckedChange={next => onChange(next === true)}
    >
      <Icon of={checked === 'some' ? Minus : Check} />
    </Radix.Root>
  );
  if (hideLabel) return box;
  return (
    <div className="tv-option">
      {box}
      <OptionText id={id} label={label} hint={hint} />
    </div>
  );
}

export function OptionText({ id, label, hint }: { id: string; label: string; hint?: ReactNode }) {
  return (
    <span className="tv-option-text">
      <label htmlFor={id}>{label}</label>
      {hint && <small id={`${id}-hint`}>{hint}</small>}
    </span>
  );
}

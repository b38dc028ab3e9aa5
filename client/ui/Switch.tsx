import { Switch as Radix } from 'radix-ui';
import { type ReactNode, useId } from 'react';
import { OptionText } from './Checkbox';

type Props = {
  label: string;
  checked: boolean;
  /** Takes effect at once. */
  onChange: (checked: boolean) => void;
  hint?: ReactNode;
  hideLabel?: boolean;
  disabled?: boolean;
};

export function Switch({ label, checked, onChange, hint, hideLabel, disabled }: Props) {
  const id = useId();
  return (
    <div className="tv-option">
      <Radix.Root
        id={id}
        className="tv-switch"
        checked={checked}
        disabled={disabled}
        aria-label={hideLabel ? label : undefined}
        aria-describedby={hint ? `${id}-hint` : undefined}
        onCheckedChange={onChange}
      >
        <Radix.Thumb />
      </Radix.Root>
      {!hideLabel && <OptionText id={id} label={label} hint={hint} />}
    </div>
  );
}

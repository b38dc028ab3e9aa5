import { Switch as Radix } from 'radix-ui';
import { type ReactNode, useEffect, useId, useState } from 'react';
import { useLang } from '../i18n/language';
import { OptionText } from './Checkbox';

type Props = {
  label: string;
  checked: boolean;
  /** Takes effect at once. */
  onChange: (checked: boolean) => void;
  hint?: ReactNode;
  /** Offers "Undo" for a few seconds after it was turned, in place of asking first. */
  undo?: boolean;
  hideLabel?: boolean;
  disabled?: boolean;
};

const UNDO_TIME = 6000;

export function Switch({ label, checked, onChange, hint, undo, hideLabel, disabled }: Props) {
  const { t } = useLang();
  const id = useId();
  const [turned, setTurned] = useState(0);

  useEffect(() => {
    if (!turned) return;
    const timer = setTimeout(() => setTurned(0), UNDO_TIME);
    return () => clearTimeout(timer);
  }, [turned]);

  function turn(next: boolean) {
    if (undo) setTurned(turned + 1);
    onChange(next);
  }

  function takeBack() {
    setTurned(0);
    onChange(!checked);
    document.getElementById(id)?.focus();
  }

  return (
    <div className="tv-option">
      <Radix.Root
        id={id}
        className="tv-switch"
        checked={checked}
        disabled={disabled}
        aria-label={hideLabel ? label : undefined}
        aria-describedby={hint ? `${id}-hint` : undefined}
        onCheckedChange={turn}
      >
        <Radix.Thumb />
      </Radix.Root>
      {!hideLabel && <OptionText id={id} label={label} hint={hint} />}
      {turned > 0 && (
        <button type="button" className="tv-link tv-undo" onClick={takeBack}>
          {t('Undo')}
        </button>
      )}
    </div>
  );
}

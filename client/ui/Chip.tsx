import type { ReactNode } from 'react';
import { Icon, type LucideIcon } from './Icon';
import { tipProps } from './tips';

type Props = {
  children: ReactNode;
  on: boolean;
  onChange: (on: boolean) => void;
  icon?: LucideIcon;
  tip?: string;
  disabled?: boolean;
};

/** One filter that is on or off by itself. For one of several take ChoiceButtons. */
export function Chip({ children, on, onChange, icon, tip, disabled }: Props) {
  return (
    <button
      type="button"
      className="tv-chip"
      aria-pressed={on}
      disabled={disabled}
      onClick={() => onChange(!on)}
      {...tipProps(tip)}
    >
      {icon && <Icon of={icon} />}
      <b>{children}</b>
    </button>
  );
}

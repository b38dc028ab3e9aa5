import type { ComponentProps } from 'react';
import { Icon, type LucideIcon } from './Icon';
import { tipProps } from './tips';

type Props = Omit<ComponentProps<'button'>, 'type'> & { icon: LucideIcon; label: string };

/** A small button inside a field, at its end: to empty it, to open its calendar. */
export function FieldButton({ icon, label, ...rest }: Props) {
  return (
    <button {...rest} {...tipProps(label)} type="button" className="tv-clear" aria-label={label}>
      <Icon of={icon} />
    </button>
  );
}

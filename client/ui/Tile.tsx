import { Check } from 'lucide-react';
import type { ComponentProps } from 'react';
import { classes } from './classes';
import { Icon, type LucideIcon } from './Icon';

type Props = Omit<ComponentProps<'button'>, 'type'> & {
  icon: LucideIcon;
  /** The colour of its meaning, such as var(--ok) for cash. */
  color?: string;
  /** Already taken, shown with a tick. */
  done?: boolean;
};

/** A large choice for a finger, such as a way to pay. Put several in a `Tiles`. */
export function Tile({ icon, color, done, className, children, ...rest }: Props) {
  return (
    <button
      {...rest}
      type="button"
      className={classes('tv-paytile', className)}
      style={{ '--c': color, ...rest.style }}
      data-state={done ? 'done' : undefined}
    >
      <Icon of={done ? Check : icon} size="lg" />
      <span>{children}</span>
    </button>
  );
}

export function Tiles({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={classes('tv-paytiles', className)} />;
}

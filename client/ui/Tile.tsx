import type { ComponentProps } from 'react';
import { classes } from './classes';
import { Icon, type LucideIcon } from './Icon';

type Props = Omit<ComponentProps<'button'>, 'type'> & {
  icon: LucideIcon;
  /** The colour of its meaning, such as var(--ok) for cash. */
  color?: string;
};

/** A large choice for a finger, such as a way to pay. Put several in a `Tiles`. */
export function Tile({ icon, color, className, children, ...rest }: Props) {
  return (
    <button
      {...rest}
      type="button"
      className={classes('tv-paytile', className)}
      style={{ '--c': color, ...rest.style }}
    >
      <Icon of={icon} size="lg" />
      <span>{children}</span>
    </button>
  );
}

export function Tiles({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={classes('tv-paytiles', className)} />;
}

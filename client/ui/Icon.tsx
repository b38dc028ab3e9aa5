import type { LucideIcon } from 'lucide-react';
import { classes } from './classes';

export type { LucideIcon };

type Props = {
  of: LucideIcon;
  size?: 'sm' | 'lg';
  /** Arrows along the reading direction turn round in Arabic. */
  flip?: boolean;
  /** Filled, as a sign that something is on. */
  full?: boolean;
  className?: string;
};

export function Icon({ of: Drawing, size, flip, full, className }: Props) {
  return (
    <Drawing
      aria-hidden
      className={classes(
        'tv-icon',
        size && `tv-icon-${size}`,
        flip && 'tv-flip',
        full && 'tv-icon-full',
        className,
      )}
    />
  );
}

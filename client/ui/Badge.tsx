import type { ReactNode } from 'react';
import { classes } from './classes';
import { Icon, type LucideIcon } from './Icon';

export type Tone = 'ok' | 'bad' | 'warn' | 'info';

/** A state in one or two words. Colour alone says nothing: the word or icon carries it. */
export function Badge({ tone, icon, children }: { tone?: Tone; icon?: LucideIcon; children: ReactNode }) {
  return (
    <span className={classes('tv-badge', tone && `tv-${tone}`)}>
      {icon && <Icon of={icon} size="sm" />}
      <span>{children}</span>
    </span>
  );
}

/** How many wait behind a button or tab. */
export function Count({ children, warn }: { children: ReactNode; warn?: boolean }) {
  return <b className={classes('tv-count', warn && 'tv-count-warn')}>{children}</b>;
}

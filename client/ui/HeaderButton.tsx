import type { ComponentProps, ReactNode } from 'react';
import { Link } from 'react-router';
import { classes } from './classes';
import { Icon, type LucideIcon } from './Icon';
import { tipProps } from './tips';

/** What every button of the header takes, so that it also serves as a row of a menu. */
export type HeaderPart = {
  /** In the bar the icon stands over the word; in a menu beside it. */
  variant?: 'stack' | 'row';
  /** Runs when the button has acted, so that its menu closes. */
  onPick?: () => void;
};

type Props = Pick<HeaderPart, 'variant'> &
  Omit<ComponentProps<'button'>, 'type' | 'title'> & {
    icon: LucideIcon;
    label: ReactNode;
    /** The tooltip, where it says more than the label. */
    title?: string;
    /** The address that it opens, in place of `onClick`. */
    to?: string;
    /** How many wait behind it; none shows nothing. */
    badge?: number;
    /** Another colour for the count, such as `tv-count-warn`. */
    badgeClass?: string;
    active?: boolean;
    tone?: 'neutral' | 'warn' | 'danger';
  };

const TONES = { neutral: undefined, warn: 'hover:text-warn', danger: 'hover:text-bad' };

export function HeaderButton({
  icon,
  label,
  title,
  to,
  badge = 0,
  badgeClass,
  active,
  tone = 'neutral',
  variant = 'stack',
  className,
  ...rest
}: Props) {
  const row = variant === 'row';
  const props = {
    ...(row && { role: 'menuitem', tabIndex: -1 }),
    ...tipProps(title),
    className: classes(!row && 'tv-hbtn', TONES[tone], active && 'text-accent-text', className),
  };
  const content = (
    <>
      <Icon of={icon} />
      <span className={row ? 'me-auto' : undefined}>{label}</span>
      {badge > 0 && <b className={classes('tv-count', badgeClass)}>{badge}</b>}
    </>
  );
  if (to) {
    return (
      <Link {...props} to={to}>
        {content}
      </Link>
    );
  }
  return (
    <button {...props} {...rest} type="button">
      {content}
    </button>
  );
}

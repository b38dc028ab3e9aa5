import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { useMayOpen } from '../../office/useMayOpen';
import { Icon } from '../../ui/Icon';
import './standalone.css';

type Props = { children: ReactNode; label: string } & ({ to: string } | { onPress: (() => void) | false });

/** A tile's figure that makes the whole tile lead somewhere, as long as the person may go there. */
export function LinkedFigure({ children, label, ...target }: Props) {
  const mayOpen = useMayOpen();
  const content = (
    <>
      <span className="sr-only">{label}: </span>
      {children}
      <Icon of={ChevronRight} size="sm" flip />
    </>
  );
  if ('to' in target) {
    return mayOpen(target.to) ? (
      <Link className="tv-stat-link" to={target.to}>
        {content}
      </Link>
    ) : (
      children
    );
  }
  if (!target.onPress) return children;
  return (
    <button type="button" className="tv-stat-link" onClick={target.onPress}>
      {content}
    </button>
  );
}

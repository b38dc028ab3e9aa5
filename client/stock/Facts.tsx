import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Icon } from '../ui/Icon';

/** What a form works out while it is typed. */
export function Facts({ children }: { children: ReactNode }) {
  return <dl className="grid gap-1 border-line border-t pt-3">{children}</dl>;
}

export function Fact({ label, children }: { label: ReactNode; children: ReactNode }) {
  return (
    <div className="flex flex-wrap items-baseline justify-between gap-x-4">
      <dt className="tv-quiet">{label}</dt>
      <dd className="tv-strong">{children}</dd>
    </div>
  );
}

export function Becomes({ from, to }: { from: ReactNode; to: ReactNode }) {
  return (
    <span className="tv-with-icon">
      {from}
      <Icon of={ArrowRight} size="sm" flip />
      {to}
    </span>
  );
}

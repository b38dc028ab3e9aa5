import type { ReactNode } from 'react';
import { classes } from '../../ui/classes';
import { Icon, type LucideIcon } from '../../ui/Icon';

export function Panel({ children, className }: { children: ReactNode; className?: string }) {
  return <div className={classes('tv-block', className)}>{children}</div>;
}

export function SectionHeader({ title, action }: { title: string; action?: ReactNode }) {
  return (
    <header className="flex items-center justify-between pt-3.5 font-bold first:pt-0">
      <h2>{title}</h2>
      {action}
    </header>
  );
}

type MessageProps = { icon?: LucideIcon; title: string; hint?: string; children?: ReactNode };

/** A panel that says one thing, with what can be done about it underneath. */
export function Message({ icon, title, hint, children }: MessageProps) {
  return (
    <Panel className="grid gap-3 py-3">
      <div className="flex items-start gap-3">
        {icon && <Icon of={icon} className="mt-0.5 text-ink-2" />}
        <div>
          <p className={hint ? 'font-bold' : 'text-ink-2'}>{title}</p>
          {hint && <p className="text-sm text-ink-2">{hint}</p>}
        </div>
      </div>
      {children}
    </Panel>
  );
}

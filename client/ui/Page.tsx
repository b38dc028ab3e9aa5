import { type ComponentProps, createContext, type ReactNode, use, useState } from 'react';
import { createPortal } from 'react-dom';
import { classes } from './classes';
import { Icon, type LucideIcon } from './Icon';

type PageProps = {
  title: ReactNode;
  description?: ReactNode;
  icon?: LucideIcon;
  /** Buttons at the end of the heading, the primary one last; they are not printed. */
  actions?: ReactNode;
  /** What the heading says on paper only, such as the period of a report. */
  printed?: ReactNode;
  children: ReactNode;
};

/** The frame gives a page without an icon of its own the one of its sidebar entry. */
export const PageIcon = createContext<LucideIcon | undefined>(undefined);

const HeadEnd = createContext<HTMLElement | null>(null);

/** Puts the "Add" of a tab or a list where every page has it: at the end of the heading. */
export function HeadActions({ children }: { children: ReactNode }) {
  const end = use(HeadEnd);
  return end && createPortal(children, end);
}

/** A page of the back office: heading, then its parts one under the other. */
export function Page({ title, description, icon: own, actions, printed, children }: PageProps) {
  const icon = own ?? use(PageIcon);
  const [end, setEnd] = useState<HTMLElement | null>(null);
  return (
    <>
      <header className="tv-head">
        <div className="tv-head-title">
          {icon && (
            <span className="tv-thumb">
              <Icon of={icon} />
            </span>
          )}
          <div className="min-w-0">
            <h1>{title}</h1>
            {description && <p>{description}</p>}
            {printed && <p className="report-print-caption">{printed}</p>}
          </div>
        </div>
        <div ref={setEnd} className="tv-buttons empty:hidden" data-print-hide>
          {actions}
        </div>
      </header>
      <HeadEnd value={end}>{children}</HeadEnd>
    </>
  );
}

type ToolbarProps = ComponentProps<'div'> & {
  /** Stays in sight while the page scrolls. */
  sticky?: boolean;
};

/** Search, filters and switches above what they act on. */
export function Toolbar({ sticky, className, ...rest }: ToolbarProps) {
  const bar = <div {...rest} className={classes('tv-toolbar', className)} data-print-hide />;
  return sticky ? <div className="tv-sticky">{bar}</div> : bar;
}

type PanelProps = {
  title: ReactNode;
  icon?: LucideIcon;
  /** Controls at the end of the heading, such as a switch of view. */
  extra?: ReactNode;
  note?: ReactNode;
  children: ReactNode;
  className?: string;
};

/** A titled part of a page. Space and the heading set it apart, not a frame. */
export function Panel({ title, icon, extra, note, children, className }: PanelProps) {
  return (
    <section className={classes('tv-section', className)}>
      <header>
        {icon && <Icon of={icon} />}
        <h2>{title}</h2>
        {extra}
      </header>
      {note && <p>{note}</p>}
      {children}
    </section>
  );
}

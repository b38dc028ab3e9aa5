import type { ReactNode } from 'react';
import { Count } from '../ui/Badge';

type Props = { number: number; title: string; hint?: ReactNode; children: ReactNode };

/** One of the numbered steps of an import: template, file, rows. */
export function ImportStep({ number, title, hint, children }: Props) {
  return (
    <section className="grid grid-cols-1 content-start gap-3">
      <header>
        <h2 className="tv-with-icon tv-strong text-base">
          <Count>{number}</Count>
          {title}
        </h2>
        {hint && <p className="tv-hint">{hint}</p>}
      </header>
      {children}
    </section>
  );
}

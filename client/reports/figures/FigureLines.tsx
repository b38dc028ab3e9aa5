import type { ReactNode } from 'react';
import { classes } from '../../ui/classes';
import { Fig } from '../../ui/Figures';
import { formatAmount } from '../../ui/format';

export type FigureLine = {
  label: ReactNode;
  /** A number is an amount. */
  value: ReactNode;
  hint?: ReactNode;
  /** A step is indented; a result is bold, under a rule. */
  kind?: 'step' | 'result';
  tone?: 'ok' | 'warn' | 'bad' | 'faint';
  /** What the line is made of. */
  under?: ReactNode;
};

/** A reckoning, line by line. */
export function FigureLines({ lines }: { lines: readonly (FigureLine | false)[] }) {
  return (
    <ul className="tv-steps">
      {lines.map(
        (line, at) =>
          line && (
            <li key={at} data-kind={line.kind ?? 'start'} className="flex-wrap gap-x-3">
              <span className="flex-1">
                {line.label}
                {line.hint && <small>{line.hint}</small>}
              </span>
              <span className={classes(line.tone && `tv-${line.tone}`)}>
                {typeof line.value === 'number' ? <Fig>{formatAmount(line.value)}</Fig> : line.value}
              </span>
              {line.under && <div className="w-full empty:hidden">{line.under}</div>}
            </li>
          ),
      )}
    </ul>
  );
}

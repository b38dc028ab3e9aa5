import type { ReactNode } from 'react';
import { classes } from '../../ui/classes';

type Props = {
  label: ReactNode;
  value: ReactNode;
  /** A code or address, which reads left to right. */
  mono?: boolean;
  good?: boolean;
  warn?: boolean;
  bad?: boolean;
};

export function SyncPanelRow({ label, value, mono, good, warn, bad }: Props) {
  const tone = bad ? 'font-bold text-bad' : good ? 'text-ok' : warn ? 'text-warn' : undefined;
  return (
    <div className="flex items-baseline justify-between gap-4 py-1">
      <dt className="flex-none text-ink-2">{label}</dt>
      <dd dir={mono ? 'ltr' : undefined} className={classes('truncate text-end', mono && 'font-mono', tone)}>
        {value}
      </dd>
    </div>
  );
}

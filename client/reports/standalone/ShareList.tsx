import type { ReactNode } from 'react';
import { ShareBar } from '../../ui/Stats';
import { largest } from '../figures/columns';

type Props = { rows: { name: string; value: number; text: ReactNode }[]; empty: string; color?: string };

/** Names with their figures, and under each its bar. */
export function ShareList({ rows, empty, color }: Props) {
  if (rows.length === 0) return <div className="tv-more">{empty}</div>;
  const most = largest(rows, row => row.value);
  return (
    <ul className="tv-list tv-list-shares">
      {rows.map(({ name, value, text }, at) => (
        <li key={at}>
          <span className="gap-3">
            <bdi>{name}</bdi>
            <span className="whitespace-nowrap text-ink-2">{text}</span>
          </span>
          <ShareBar value={value} max={most} color={color} />
        </li>
      ))}
    </ul>
  );
}

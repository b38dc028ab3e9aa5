import type { ReactNode } from 'react';
import { ShareBar } from '../../ui/Stats';
import { largest } from './columns';

type Share = { name: string; value: number; figure: ReactNode; under?: ReactNode; color?: string };
type Props = { rows: Share[]; max?: number; empty?: string };

/** Names with a figure and a thin bar each; without `max` the largest fills its bar. */
export function ShareList({ rows, max = largest(rows, row => row.value), empty }: Props) {
  if (rows.length === 0) return <p className="tv-more">{empty}</p>;
  return (
    <ul className="tv-list tv-list-shares">
      {rows.map(({ name, value, figure, under, color }, at) => (
        <li key={at}>
          <span>
            <bdi>{name}</bdi>
            <span>{figure}</span>
          </span>
          <ShareBar value={value} max={value > 0 ? max : 0} color={color} />
          {under && <small className="pt-1">{under}</small>}
        </li>
      ))}
    </ul>
  );
}

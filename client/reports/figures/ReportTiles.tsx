import type { ReactNode } from 'react';
import { Money, Num } from '../../ui/Figures';
import { StatCard, Stats } from '../../ui/Stats';
import { formatCount, formatRate } from './formats';

export type ReportTile = {
  label: string;
  hint?: ReactNode;
  /** In percent; null shows a dash, leaving it out shows no badge. */
  growth?: number | null;
  /** Growth is bad. */
  invert?: boolean;
  /** Colours the figure. */
  tone?: 'ok' | 'warn' | 'bad';
} & ({ money: number } | { count: number } | { percent: number | null } | { value: ReactNode });

export type TileList = readonly (ReportTile | false | null | undefined)[];

type Props = { tiles: TileList; small?: boolean; columns?: number };

/** The figures that answer a report's question, in one row; `small` for a second row. */
export function ReportTiles({ tiles, small, columns }: Props) {
  const shown = tiles.filter(tile => !!tile);
  return (
    <Stats columns={columns ?? Math.max(4, shown.length)} small={small}>
      {shown.map(tile => (
        <StatCard
          key={tile.label}
          {...tile}
          value={<span className={tile.tone && `tv-${tile.tone}`}>{figureOf(tile)}</span>}
        />
      ))}
    </Stats>
  );
}

function figureOf(tile: ReportTile): ReactNode {
  if ('money' in tile) return <Money value={tile.money} />;
  if ('count' in tile) return <Num>{formatCount(tile.count)}</Num>;
  return 'percent' in tile ? <Num>{formatRate(tile.percent)}</Num> : tile.value;
}

import type { ReactNode } from 'react';
import { formatCount } from '../../reports/figures/formats';
import { Money, Num } from '../../ui/Figures';

/** Only the figure that a screen is about is `primary`. */
export type TileTone = 'primary' | 'good' | 'bad';

/** A figure that is missing shows as 0. */
export type StatTile = { label: string; sub?: string; tone?: TileTone | false } & (
  | { money: number | undefined }
  | { count: number | undefined }
  | { text: string }
);

const TONES = { primary: 'text-accent-text', good: 'tv-ok', bad: 'tv-bad' };

/** Two beside each other. Of an odd number the first has the whole width. */
export function StatTiles({ tiles }: { tiles: (StatTile | false)[] }) {
  return (
    <dl className="tv-phone-tiles">
      {tiles.map(
        tile =>
          tile && (
            <div key={tile.label}>
              <dt>{tile.label}</dt>
              <dd>
                <span className={tile.tone ? TONES[tile.tone] : undefined}>{figureOf(tile)}</span>
                {tile.sub && <small>{tile.sub}</small>}
              </dd>
            </div>
          ),
      )}
    </dl>
  );
}

function figureOf(tile: StatTile): ReactNode {
  if ('money' in tile) return <Money value={tile.money} />;
  return <Num>{'count' in tile ? formatCount(tile.count) : tile.text}</Num>;
}

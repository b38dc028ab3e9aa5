import { Num } from '../Figures';
import { formatNumber } from '../format';
import type { NamedValue } from './RankedBars';

type Props = { label: string; rows: readonly NamedValue[]; format: (value: number) => string };

const COLORS = ['gain', 'rate', 'series-1', 'series-4', 'series-5', 'loss', 'ink-3'];
/** Between two slices, in degrees. */
const GAP = 2;

/** The parts of a whole, each named beside the ring with its share and figure. */
export function RingChart({ label, rows, format }: Props) {
  const whole = rows.reduce((sum, row) => sum + Math.max(0, row.value), 0) || 1;
  let angle = 0;
  const slices = rows.map((row, at) => {
    const share = Math.max(0, row.value) / whole;
    const start = angle;
    angle += share * 360;
    return { ...row, at, share, start, color: row.color ?? `var(--${COLORS[at % COLORS.length]})` };
  });
  return (
    <div className="tv-ring">
      <svg viewBox="-50 -50 100 100" role="img" aria-label={label}>
        {slices.map(({ at, name, value, share, start, color }) => (
          <circle
            key={at}
            r={40}
            pathLength={360}
            stroke={color}
            strokeDasharray={`${share === 1 ? 360 : Math.max(share * 180, share * 360 - GAP)} 360`}
            transform={`rotate(${start - 90})`}
          >
            <title>{`${name}: ${format(value)}`}</title>
          </circle>
        ))}
      </svg>
      <ul className="tv-list">
        {slices.map(({ at, name, value, share, color }) => (
          <li key={at}>
            <span>
              <i style={{ '--c': color }} />
              <bdi>{name}</bdi>
            </span>
            <Num className="text-ink-3">{formatNumber(share * 100, 0)}%</Num>
            <b>{format(value)}</b>
          </li>
        ))}
      </ul>
    </div>
  );
}

import { mapTuple } from '../../../shared/mapTuple';
import { enter, fadeOut, pop } from './motion';
import type { Title } from './script';

type Props = Title & { t: number; at: number; until?: number };

export function TitleCard({
  t,
  at,
  until = Number.POSITIVE_INFINITY,
  kicker,
  first,
  second,
  size = 112,
}: Props) {
  if (t < at || t >= until) return null;
  const [a, b, c] = mapTuple([0, 0.35, 0.6], delay => enter(t, at + delay, 0.8));
  const rising = (shown: number, from: number) => ({
    opacity: shown,
    translate: `0 ${(1 - shown) * from}px`,
  });
  return (
    <div className="tv-film-title" style={{ opacity: fadeOut(t, until - 0.5, 0.5) }}>
      <img
        src="/tavlin-logo.png"
        alt=""
        style={{ opacity: a, scale: 0.7 + 0.3 * pop(t, at, 0.9), rotate: `${8 * a - 8}deg` }}
      />
      <div style={{ translate: `${-6 * (t - at)}px` }}>
        <small style={rising(a, 20)}>{kicker}</small>
        <b style={rising(b, 30)}>{first}</b>
        <h1 style={{ ...rising(c, 30), fontSize: size }}>{second}</h1>
      </div>
    </div>
  );
}

/** Three circles that drift and never stop. */
export function Backdrop({ t }: { t: number }) {
  const [d, e] = [Math.sin(0.25 * t), Math.cos(0.2 * t)];
  return (
    <div className="tv-film-backdrop">
      <i style={{ translate: `${-40 * d}px ${30 * e}px` }} />
      <i style={{ translate: `${30 * e}px ${-25 * d}px` }} />
      <i style={{ translate: `${20 * d}px ${15 * e}px` }} />
    </div>
  );
}

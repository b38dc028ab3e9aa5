import { lazy, Suspense } from 'react';
import type { ChartProps, Series } from './SeriesChart';

export type { ChartProps, Series };

const SeriesChart = lazy(() => import('./SeriesChart'));

/** The chart code comes with the first chart that is shown. Several series also need a `Legend`. */
export function Chart(props: ChartProps) {
  return (
    <Suspense fallback={<i className="tv-skel" style={{ height: props.height ?? 300 }} />}>
      <SeriesChart {...props} />
    </Suspense>
  );
}

/** Which colour is which, for the end of the panel's heading. */
export function Legend({ series }: { series: readonly Series[] }) {
  return (
    <p className="tv-legend">
      {series.map((one, index) => (
        <span key={one.key} style={{ '--c': one.color ?? `var(--series-${(index % 5) + 1})` }}>
          <i />
          {one.label}
        </span>
      ))}
    </p>
  );
}

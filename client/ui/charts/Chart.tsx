import { lazy, Suspense } from 'react';
import type { ChartProps, Series } from './SeriesChart';

export type { ChartProps, Series };

const SeriesChart = lazy(() => import('./SeriesChart'));

/** The chart code comes with the first chart that is shown. */
export function Chart(props: ChartProps) {
  return (
    <figure className="tv-figure">
      {props.series.length > 1 && <Legend series={props.series} />}
      <Suspense fallback={<i className="tv-skel" style={{ height: props.height ?? 300 }} />}>
        <SeriesChart {...props} />
      </Suspense>
    </figure>
  );
}

function Legend({ series }: { series: readonly Series[] }) {
  return (
    <figcaption className="tv-legend">
      {series.map((one, index) => (
        <span key={one.key} style={{ '--c': one.color ?? `var(--series-${(index % 5) + 1})` }}>
          <i />
          {one.label}
        </span>
      ))}
    </figcaption>
  );
}

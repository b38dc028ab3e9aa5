import { Fragment } from 'react';

/** Short facts in a line; each keeps its own direction, and those that are missing leave no gap. */
export function Facts({ of }: { of: readonly (string | false | null | undefined)[] }) {
  return of.filter(Boolean).map((fact, at) => (
    <Fragment key={at}>
      {at > 0 && ' · '}
      <bdi>{fact}</bdi>
    </Fragment>
  ));
}

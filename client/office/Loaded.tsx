import type { ReactNode } from 'react';
import type { Load } from '../app/reading/useLoad';
import { LoadFailed, Loading } from '../ui/States';

type Props<T> = {
  of: Load<T>;
  /** What a failed load says. */
  failure?: string;
  /** In place of a list without rows. */
  empty?: ReactNode;
  children: (data: T) => ReactNode;
};

/** Shows its children only with data. When a later load fails, it says so above the older data. */
export function Loaded<T>({ of: { data, failed, refresh }, failure, empty, children }: Props<T>) {
  const problem = failed && <LoadFailed message={failure} onRetry={refresh} />;
  if (data === undefined) return problem || <Loading />;
  const nothing = empty !== undefined && Array.isArray(data) && data.length === 0;
  return (
    <>
      {problem}
      {nothing ? !failed && empty : children(data)}
    </>
  );
}

/** Several loads as one, whose data is there when all of theirs is. */
export function allOf<Data extends object>(loads: { [Name in keyof Data]: Load<Data[Name]> }): Load<Data> {
  const named = Object.entries<Load<unknown>>(loads);
  const failure = named.find(([, load]) => load.failed)?.[1];
  const whole = named.every(([, load]) => load.data !== undefined);
  return {
    data: whole ? (Object.fromEntries(named.map(([name, load]) => [name, load.data])) as Data) : undefined,
    failed: failure !== undefined,
    error: failure?.error ?? '',
    refresh: async () => void (await Promise.all(named.map(([, load]) => load.refresh()))),
  };
}

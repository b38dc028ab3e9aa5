import { useCallback, useEffect, useState } from 'react';
import { useComingBack } from '../../app/reading/useComingBack';
import { REPORT_WITHIN } from '../../app/reading/useLoad';
import { useStore } from '../../app/store';
import { ANSWER_WITHIN, createResource, pollWhileVisible, type ResourceState, resourceAt } from './resource';

export type Resource<T> = ResourceState<T> & { refresh: () => void };

/** Older figures are read again when somebody comes back: an installed app stays open for days. */
const FRESH_MS = 60_000;

/**
 * Asks once for each path, and again on `refresh`. With `every` for what is true at this moment: an answer that takes
 * longer than the next question is of no use.
 */
export function useResource<T>(path: string, every?: number): Resource<T> {
  const [{ state, busy, ask, stop }] = useState(() =>
    createResource<T>(every ? ANSWER_WITHIN : REPORT_WITHIN),
  );
  const refresh = useCallback(() => void ask(path), [ask, path]);
  useEffect(() => {
    if (every) return pollWhileVisible(refresh, stop, every);
    refresh();
    return stop;
  }, [refresh, stop, every]);

  // A new path is drawn once before it is asked for.
  const known = resourceAt(path, useStore(state), useStore(busy));
  // What a phone asked before it went into a pocket may never be answered; polling looks after itself.
  useComingBack(() => {
    const isOld = known.at !== null && Date.now() - known.at > FRESH_MS;
    if (every ? !known.loading && known.error !== null : known.loading || known.error !== null || isOld)
      refresh();
  });

  return { ...known, refresh };
}

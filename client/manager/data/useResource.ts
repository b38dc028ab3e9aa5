import { useCallback, useEffect, useRef, useState } from 'react';
import { useComingBack } from '../../app/reading/useComingBack';
import { REPORT_WITHIN } from '../../app/reading/useLoad';
import { useStore } from '../../app/store';
import { ANSWER_WITHIN, createResource, pollWhileVisible, type ResourceState, resourceAt } from './resource';

export type Resource<T> = ResourceState<T> & { refresh: () => void };

/** Older figures are read again when somebody comes back: an installed app stays open for days. */
const FRESH_MS = 60_000;

/** What every screen that reads figures is given. */
export type Reading = { onSessionExpired: () => void };

/** For reports and lists: asks once for each path, and again on `refresh`. */
export const useFetchedResource = <T>(path: string, onSessionExpired: () => void) =>
  useResource<T>(path, onSessionExpired);

/** For what is true at this moment: an answer that takes longer than the next question is of no use. */
export const usePolledResource = <T>(path: string, every: number, onSessionExpired: () => void) =>
  useResource<T>(path, onSessionExpired, every);

function useResource<T>(path: string, onSessionExpired: () => void, every?: number): Resource<T> {
  const [{ state, busy, ask, stop }] = useState(() =>
    createResource<T>(every ? ANSWER_WITHIN : REPORT_WITHIN),
  );
  const expire = useRef(onSessionExpired);
  useEffect(() => {
    expire.current = onSessionExpired;
  });

  const refresh = useCallback(() => void ask(path, () => expire.current()), [ask, path]);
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

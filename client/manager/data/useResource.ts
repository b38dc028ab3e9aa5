import { useCallback, useEffect, useRef, useState } from 'react';
import { useStore } from '../../app/store';
import { createResource, pollWhileVisible, type ResourceState, unanswered } from './resource';
import { useNetworkBack } from './useNetworkBack';

export type Resource<T> = ResourceState<T> & { refresh: () => void };

/** What every screen that reads figures is given. */
export type Reading = { onSessionExpired: () => void };

/** Asks once for each path, and again on `refresh`. */
export const useFetchedResource = <T>(path: string, onSessionExpired: () => void) =>
  useResource<T>(path, onSessionExpired);

export const usePolledResource = <T>(path: string, every: number, onSessionExpired: () => void) =>
  useResource<T>(path, onSessionExpired, every);

function useResource<T>(path: string, onSessionExpired: () => void, every?: number): Resource<T> {
  const [{ state, ask, stop }] = useState(createResource<T>);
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

  const known = useStore(state);
  useNetworkBack(() => known.error !== null && refresh());

  // A new path is drawn once before it is asked for.
  return { ...(known.path === path ? known : unanswered(path)), refresh };
}

import { useEffect } from 'react';
import { watchReplies } from '../api';

/** Reads something again whenever this page has written to one of the paths that may change it. */
export function useAfterWrites(paths: RegExp, refresh: () => unknown): void {
  useEffect(
    () =>
      watchReplies((written, reply, method) => {
        if (method !== 'GET' && reply.ok && paths.test(written)) refresh();
      }),
    [refresh, paths],
  );
}

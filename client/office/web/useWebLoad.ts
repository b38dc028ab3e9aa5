import { useCallback } from 'react';
import type { Reply, RequestOptions } from '../../app/api';
import { type Load, type LoadOptions, useLoad } from '../../app/reading/useLoad';
import { isWebEdition } from '../../app/webAccount/webSession';

/**
 * `useLoad` for a web client, the same function at every render. With null, and off the cloud, it asks nothing.
 * The data belongs to `key`, as it does to a path: under another it is gone until the new answer.
 */
export function useWebLoad<T>(
  ask: ((options: RequestOptions) => Promise<Reply<T>>) | null,
  key = '',
): Load<T> {
  const get = useCallback(
    (_path: string, options: RequestOptions) => ask?.(options),
    [ask],
  ) as LoadOptions['get'];
  return useLoad<T>(ask && isWebEdition() ? `/api/web#${key}` : null, { get });
}

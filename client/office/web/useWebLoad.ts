import { useCallback } from 'react';
import type { Reply } from '../../app/api';
import { type Load, type LoadOptions, useLoad } from '../../app/useLoad';
import { isWebEdition } from '../../app/webSession';

/** `useLoad` for a web client, the same function at every render. With null, and off the cloud, it asks nothing. */
export function useWebLoad<T>(ask: (() => Promise<Reply<T>>) | null): Load<T> {
  const get = useCallback(() => ask?.(), [ask]) as LoadOptions['get'];
  return useLoad<T>(ask && isWebEdition() ? '/api/web' : null, { get });
}

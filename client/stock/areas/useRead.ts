import { useCallback, useLayoutEffect, useRef } from 'react';
import type { Reply, RequestOptions } from '../../app/api';
import { type Load, useLoad } from '../../app/useLoad';

/** `useLoad` for what a function fetches. It is read again when `key` changes, and not at all while that is null. */
export function useRead<T>(
  key: string | null,
  read: (options: RequestOptions) => Promise<Reply<T>>,
  keep = false,
): Load<T> {
  const latest = useRef(read);
  useLayoutEffect(() => {
    latest.current = read;
  });
  const get = useCallback(
    <Answer>(_key: string, options: RequestOptions) => latest.current(options) as Promise<Reply<Answer>>,
    [],
  );
  return useLoad<T>(key, { get, keep });
}

import { useMemo, useRef } from 'react';
import type { Reply } from '../../app/api';
import { type Load, type LoadOptions, useLoad } from '../../app/useLoad';

/** `useLoad` for a call of a web client. It asks again when `about` changes. */
export function useAsked<T>(ask: () => Promise<Reply<T>>, about = ''): Load<T> {
  const latest = useRef(ask);
  latest.current = ask;
  const get = useMemo(() => (() => latest.current()) as LoadOptions['get'], []);
  return useLoad<T>(about, { get });
}

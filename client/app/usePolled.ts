import { useEffect } from 'react';
import { type Load, type LoadOptions, useLoad } from './useLoad';

/** Loads, and loads again so many milliseconds after each answer. */
export function usePolled<T>(path: string | null, every: number, options?: LoadOptions): Load<T> {
  const load = useLoad<T>(path, options);
  const { refresh } = load;

  useEffect(() => {
    let timer = setTimeout(next, every);
    let over = false;
    async function next() {
      await refresh();
      if (!over) timer = setTimeout(next, every);
    }
    return () => {
      over = true;
      clearTimeout(timer);
    };
  }, [refresh, every]);

  return load;
}

import { useEffect } from 'react';
import { type Load, type LoadOptions, useLoad } from './useLoad';

/** Loads, and loads again so many milliseconds after each answer. */
export function usePolled<T>(path: string | null, every: number, options?: LoadOptions): Load<T> {
  const load = useLoad<T>(path, options);
  useRepeated(load.refresh, every);
  return load;
}

/** Runs again so many milliseconds after each answer, and rests while `every` is false. */
export function useRepeated(run: () => Promise<unknown>, every: number | false): void {
  useEffect(() => {
    if (every === false) return;
    let timer = setTimeout(next, every);
    let over = false;
    async function next() {
      await run();
      if (!over) timer = setTimeout(next, every as number);
    }
    return () => {
      over = true;
      clearTimeout(timer);
    };
  }, [run, every]);
}

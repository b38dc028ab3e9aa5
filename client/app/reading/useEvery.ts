import { useCallback, useEffect, useState } from 'react';

/** Runs every so many milliseconds, and rests while `every` is false. Another `run` starts the wait anew. */
export function useEvery(every: number | false, run: () => unknown): void {
  useEffect(() => {
    if (every === false) return;
    const timer = setInterval(run, every);
    return () => clearInterval(timer);
  }, [every, run]);
}

/** The time, for a part that is drawn anew every so many milliseconds. */
export function useNow(every: number): number {
  const [, setTicks] = useState(0);
  const tick = useCallback(() => setTicks(ticks => ticks + 1), []);
  useEvery(every, tick);
  return Date.now();
}

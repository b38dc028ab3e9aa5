import { useEffect, useState } from 'react';

/** The time, for a part that is drawn anew every so many milliseconds. */
export function useNow(every: number): number {
  const [, setTicks] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setTicks(ticks => ticks + 1), every);
    return () => clearInterval(timer);
  }, [every]);
  return Date.now();
}

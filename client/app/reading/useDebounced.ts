import { useEffect, useState } from 'react';

/** In milliseconds; between two keys less time passes. */
const PAUSE = 250;

/** The value once it has rested, such as a search text when the typing pauses. */
export function useDebounced<T>(value: T): T {
  const [rested, setRested] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setRested(value), PAUSE);
    return () => clearTimeout(timer);
  }, [value]);
  return rested;
}

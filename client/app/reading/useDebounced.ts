import { useEffect, useState } from 'react';

/** The value once it has rested, such as a search text when the typing pauses. */
export function useDebounced<T>(value: T, rest = 250): T {
  const [rested, setRested] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setRested(value), rest);
    return () => clearTimeout(timer);
  }, [value, rest]);
  return rested;
}

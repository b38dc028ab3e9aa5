import { useEffect, useState } from 'react';
import { whenHandsRest } from './hands';

/**
 * The value as it stood when nobody was touching the page. For what moves everything else as it comes and goes, such as
 * a banner: somebody may be ringing up the next sale.
 */
export function useAtRest<T>(now: T): T {
  const [shown, setShown] = useState(now);
  useEffect(() => whenHandsRest(() => setShown(now)), [now]);
  return shown;
}

import { useEffect, useEffectEvent } from 'react';

/** One return is heard as several events, of the window, the tab and the network. */
const ONE_RETURN_MS = 100;

/** Runs when somebody comes back to the page from another window, tab or app, and when its network does. */
export function useComingBack(onBack: () => void): void {
  const look = useEffectEvent(() => document.visibilityState === 'visible' && onBack());
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    function hear() {
      clearTimeout(timer);
      timer = setTimeout(() => look(), ONE_RETURN_MS);
    }
    addEventListener('focus', hear);
    addEventListener('online', hear);
    document.addEventListener('visibilitychange', hear);
    return () => {
      clearTimeout(timer);
      removeEventListener('focus', hear);
      removeEventListener('online', hear);
      document.removeEventListener('visibilitychange', hear);
    };
  }, []);
}

import { useEffect, useEffectEvent } from 'react';

/** Runs when somebody comes back to the page from another window or tab; often twice for one return. */
export function useComingBack(onBack: () => void): void {
  const look = useEffectEvent(() => document.visibilityState === 'visible' && onBack());
  useEffect(() => {
    const hear = () => look();
    addEventListener('focus', hear);
    document.addEventListener('visibilitychange', hear);
    return () => {
      removeEventListener('focus', hear);
      document.removeEventListener('visibilitychange', hear);
    };
  }, []);
}

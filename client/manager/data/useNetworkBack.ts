import { useEffect, useEffectEvent } from 'react';

/** Runs as soon as the phone has a network again, and when it is taken out of the pocket. */
export function useNetworkBack(onBack: () => void): void {
  const look = useEffectEvent(() => document.hidden || onBack());
  useEffect(() => {
    const hear = () => look();
    addEventListener('online', hear);
    document.addEventListener('visibilitychange', hear);
    return () => {
      removeEventListener('online', hear);
      document.removeEventListener('visibilitychange', hear);
    };
  }, []);
}

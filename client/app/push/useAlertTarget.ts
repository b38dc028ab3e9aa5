import { useEffect, useEffectEvent } from 'react';

/** Opens the alert that was tapped in the back office. The worker cannot move a window outside its scope. */
export function useAlertTarget(open: (url: string) => unknown): void {
  const opens = useEffectEvent(open);
  useEffect(() => {
    const worker: ServiceWorkerContainer | undefined = navigator.serviceWorker;
    function hear({ data }: MessageEvent) {
      if (data?.type === 'tavlin:open' && String(data.url).startsWith('/admin')) opens(data.url);
    }
    worker?.addEventListener('message', hear);
    return () => worker?.removeEventListener('message', hear);
  }, []);
}

import { useEffect, useRef } from 'react';

/** Opens the alert that was tapped in the back office. The worker cannot move a window outside its scope. */
export function useAlertTarget(open: (url: string) => unknown): void {
  const opens = useRef(open);
  opens.current = open;
  useEffect(() => {
    const worker: ServiceWorkerContainer | undefined = navigator.serviceWorker;
    function hear({ data }: MessageEvent) {
      if (data?.type === 'tavlin:open' && String(data.url).startsWith('/admin')) opens.current(data.url);
    }
    worker?.addEventListener('message', hear);
    return () => worker?.removeEventListener('message', hear);
  }, []);
}

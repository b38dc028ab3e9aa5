import { useEffect } from 'react';
import { useNavigate } from 'react-router';

/** The back office goes to the page of an alert that was tapped. The worker cannot move a window outside its scope. */
export function useAlertTarget(): void {
  const navigate = useNavigate();
  useEffect(() => {
    const worker: ServiceWorkerContainer | undefined = navigator.serviceWorker;
    function open({ data }: MessageEvent) {
      if (data?.type === 'tavlin:open' && String(data.url).startsWith('/admin')) navigate(data.url);
    }
    worker?.addEventListener('message', open);
    return () => worker?.removeEventListener('message', open);
  }, [navigate]);
}

import { useCallback, useEffect, useRef, useState } from 'react';
import type { Load } from '../../app/reading/useLoad';

export type DeviceLoad<T> = Load<T> & { loading: boolean; failure?: Error };

/** Like `useLoad`, for what the device itself is asked. `ask` stays the same function; the latest answer wins. */
export function useDeviceLoad<T>(ask: () => Promise<T>): DeviceLoad<T> {
  const [state, setState] = useState<{ data?: T; failure?: Error; loading: boolean }>({ loading: true });
  const latest = useRef(0);

  const refresh = useCallback(async () => {
    const mine = ++latest.current;
    setState(({ data }) => ({ data, loading: true }));
    const answer = await ask().then(
      data => ({ data }),
      failure => ({ failure }),
    );
    if (mine === latest.current) setState({ ...answer, loading: false });
  }, [ask]);
  useEffect(() => void refresh(), [refresh]);

  const { data, failure, loading } = state;
  return { data, failure, loading, failed: Boolean(failure), error: failure?.message ?? '', refresh };
}

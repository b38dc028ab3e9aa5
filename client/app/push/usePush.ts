import { useEffect, useState } from 'react';
import { disablePush, enablePush, type PushState, pushState } from './subscription';

/** This browser's alerts. `state` is missing until it is known; a `failed` attempt leaves it as it was. */
export function usePush() {
  const [state, setState] = useState<PushState>();
  const [attempt, setAttempt] = useState<'none' | 'busy' | 'failed'>('none');

  useEffect(() => {
    pushState().then(setState, () => setState('unsupported'));
  }, []);

  const attempting = (change: () => Promise<PushState>) => async () => {
    setAttempt('busy');
    try {
      setState(await change());
      setAttempt('none');
    } catch {
      setAttempt('failed');
    }
  };

  return {
    state,
    busy: attempt === 'busy',
    failed: attempt === 'failed',
    enable: attempting(enablePush),
    disable: attempting(disablePush),
  };
}

import { useSyncExternalStore } from 'react';
import { isIos, runsInstalled, STANDALONE } from '../../app/push/homeScreen';

type InstallOffer = { prompt(): Promise<unknown>; userChoice: Promise<{ outcome: string }> };

declare global {
  interface Window {
    /** Caught by the script in `manager.html`. */
    __tavlinInstallEvent?: InstallOffer | null;
  }
}

type InstallState = 'installed' | 'prompt' | 'ios' | 'manual';

function installState(): InstallState {
  if (runsInstalled()) return 'installed';
  if (window.__tavlinInstallEvent) return 'prompt';
  return isIos() ? 'ios' : 'manual';
}

export const useInstallState = (): InstallState => useSyncExternalStore(watchInstallState, installState);

function watchInstallState(onChange: () => void): () => void {
  const watching = new AbortController();
  const { signal } = watching;
  addEventListener('tavlin:installable', onChange, { signal });
  addEventListener('tavlin:installed', onChange, { signal });
  const mode = matchMedia(STANDALONE);
  mode.addEventListener('change', onChange);
  return () => {
    watching.abort();
    mode.removeEventListener('change', onChange);
  };
}

/** True when the owner accepts. An offer can be shown only once. */
export async function promptInstall(): Promise<boolean> {
  const offer = window.__tavlinInstallEvent;
  if (!offer) return false;
  try {
    await offer.prompt();
    return (await offer.userChoice).outcome === 'accepted';
  } catch {
    return false;
  } finally {
    window.__tavlinInstallEvent = null;
    dispatchEvent(new Event('tavlin:installable'));
  }
}

import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import type { TabletSession } from '../../../shared/tablets';
import { api, watchReplies } from '../api';
import { isThinEngine } from '../device/thinEngine';
import { LoadingTile } from '../pages/LoadingTile';
import { page } from '../pages/page';
import { isWebEdition } from '../webAccount/webSession';

const TabletPairingScreen = page(() => import('./TabletPairingScreen'), 'TabletPairingScreen');

/** tablet: a paired second till on the shop's network. unpaired: not yet known. local: every other device. */
type TabletMode = 'loading' | 'tablet' | 'unpaired' | 'local';
type TabletState = { mode: TabletMode; deviceName: string; isTablet: boolean };

const TabletValue = createContext<TabletState | null>(null);

export function TabletProvider({ children }: { children: ReactNode }) {
  const [state, setState] = useState(stateOf('loading'));

  useEffect(() => {
    let left = false;
    askForTablet().then(answer => !left && setState(answer));
    return () => {
      left = true;
    };
  }, []);

  useEffect(() => (state.isTablet ? reloadWhenRevoked() : undefined), [state.isTablet]);

  return <TabletValue value={state}>{children}</TabletValue>;
}

export function useTablet(): TabletState {
  const state = use(TabletValue);
  if (!state) throw new Error('useTablet must be used within a TabletProvider');
  return state;
}

/** Whether this is the machine that holds all of the shop's data: no tablet, no page of the cloud and no thin till. */
export const useIsMainMachine = (): boolean => !useTablet().isTablet && !isWebEdition() && !isThinEngine();

/** Holds the application back on a tablet that the shop does not know yet. */
export function TabletPairingGate({ children }: { children: ReactNode }) {
  const { mode } = useTablet();
  if (isWebEdition()) return children;
  if (mode === 'loading') return <LoadingTile />;
  return mode === 'unpaired' ? <TabletPairingScreen /> : children;
}

// Without an answer the device is the shop's own: nobody may be locked out of the main till by this question.
async function askForTablet(): Promise<TabletState> {
  const reply = await api.get<TabletSession | undefined>('/api/tablet/session');
  const session = reply.ok ? reply.data : undefined;
  if (session?.mode === 'tablet') return stateOf('tablet', session.name);
  return stateOf(session?.mode === 'unpaired' ? 'unpaired' : 'local');
}

/**
 * The shop refuses everything of a tablet that the manager has revoked, right PINs too. A fresh page says how it is
 * paired again.
 */
function reloadWhenRevoked(): () => void {
  let asking = false;
  return watchReplies(async (_path, { status }) => {
    if (asking || (status !== 401 && status !== 403)) return;
    asking = true;
    if ((await askForTablet()).mode === 'unpaired') location.reload();
    asking = false;
  });
}

function stateOf(mode: TabletMode, deviceName = ''): TabletState {
  return { mode, deviceName, isTablet: mode === 'tablet' };
}

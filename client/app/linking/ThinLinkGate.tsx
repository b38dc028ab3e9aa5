import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { detectThinEngine, isThinEngineLinked } from '../device/thinEngine';
import { LoadingTile } from '../pages/LoadingTile';
import { page } from '../pages/page';
import { isTablet } from '../pairing/tablet';
import { isWebEdition } from '../webAccount/webSession';

const ThinEngineLinkScreen = page(() => import('./ThinEngineLinkScreen'), 'ThinEngineLinkScreen');

/** Holds a thin till back until the owner has linked it: its products, staff and prices come from the account. */
export function ThinLinkGate({ children }: { children: ReactNode }) {
  const { resolved, isThin, linked, refresh } = useThinLink();
  if (isWebEdition()) return children;
  if (!resolved) return <LoadingTile />;
  return isThin && !linked && !isTablet() ? <ThinEngineLinkScreen onLinked={refresh} /> : children;
}

function useThinLink() {
  const [state, setState] = useState({ resolved: false, isThin: false, linked: false });

  const refresh = useCallback(async () => {
    const isThin = await detectThinEngine();
    setState({ resolved: true, isThin, linked: isThin && (await isThinEngineLinked()) });
  }, []);

  useEffect(() => {
    refresh();
  }, [refresh]);

  return { ...state, refresh };
}

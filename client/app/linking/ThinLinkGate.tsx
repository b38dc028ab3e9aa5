import { type ReactNode, useEffect, useState } from 'react';
import { detectThinEngine, isThinEngineLinked } from '../device/thinEngine';
import { LoadingTile } from '../pages/LoadingTile';
import { page } from '../pages/page';
import { isTablet } from '../pairing/tablet';
import { isWebEdition } from '../webAccount/webSession';

const ThinEngineLinkScreen = page(() => import('./ThinEngineLinkScreen'), 'ThinEngineLinkScreen');

/** Holds a thin till back until the owner has linked it: its products, staff and prices come from the account. */
export function ThinLinkGate({ children }: { children: ReactNode }) {
  const [needsLink, setNeedsLink] = useState<boolean>();
  useEffect(() => {
    detectThinEngine().then(async isThin => setNeedsLink(isThin && !(await isThinEngineLinked())));
  }, []);
  if (isWebEdition()) return children;
  if (needsLink === undefined) return <LoadingTile />;
  return needsLink && !isTablet() ? <ThinEngineLinkScreen /> : children;
}

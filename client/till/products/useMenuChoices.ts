import { useState } from 'react';
import type { BusinessType } from '../../../shared/businessTypes';
import { useDeviceProfile } from '../../app/device/deviceProfile';
import {
  defaultMenuView,
  MENU_VIEWS,
  type MenuView,
  nextMenuView,
  prefersDrillNav,
  readMenuView,
  readScanMode,
  storeDrillNav,
  storeMenuView,
  storeScanMode,
} from './menuChoices';

/** How the products are shown on this device: what its profile says, then the cashier, then what fits. */
export function useMenuChoices(businessType: BusinessType, panelWidth: number) {
  const { policy } = useDeviceProfile();
  const profileView = policy.menu_view;
  const locked = policy.lock_menu_view && profileView !== '';
  const [picked, setPicked] = useState(() => ({ view: readMenuView(), under: '' }));
  const [scan, setScan] = useState(() => scanModeAtStart(businessType));
  const [drill, setDrill] = useState(prefersDrillNav);

  // A view that the profile names counts until the cashier picks another one.
  const view =
    (picked.under === profileView && picked.view) ||
    MENU_VIEWS.find(name => name === profileView) ||
    defaultMenuView(panelWidth || innerWidth);
  const scanByChoice = scan ?? businessType === 'supermarket';

  return {
    view,
    locked,
    setView(next: MenuView) {
      if (locked) return;
      setPicked({ view: next, under: profileView });
      storeMenuView(next);
    },
    nextView: nextMenuView(view),
    scanning: profileView === '' ? scanByChoice : profileView === 'scan',
    /** Missing where the device's profile decides. */
    toggleScanning:
      profileView === ''
        ? () => {
            setScan(!scanByChoice);
            storeScanMode(!scanByChoice);
          }
        : undefined,
    drill,
    setDrill(on: boolean) {
      setDrill(on);
      storeDrillNav(on);
    },
  };
}

let started = false;

/** Every working day of a supermarket begins with the scanner, whatever was looked at last. */
function scanModeAtStart(businessType: BusinessType): boolean | undefined {
  const stored = readScanMode();
  if (started) return stored;
  started = true;
  if (businessType !== 'supermarket' || stored !== false) return stored;
  storeScanMode(undefined);
  return undefined;
}

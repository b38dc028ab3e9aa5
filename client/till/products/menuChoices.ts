import { desktopBridge } from '../../app/device/desktop';
import { readDevice, writeDevice } from '../../app/device/device';

/** How this device likes its menu: the size of the cards, barcodes first, categories first. */

export const MENU_VIEWS = ['grid', 'pos', 'compact'] as const;
export type MenuView = (typeof MENU_VIEWS)[number];

const VIEW = 'tavlin_menu_view';
const SCAN = 'tavlin_scan_mode';
const NAV = 'tavlin_menu_nav';

export function readMenuView(): MenuView | undefined {
  const stored = readDevice(VIEW);
  return MENU_VIEWS.find(view => view === stored);
}

export const storeMenuView = (view: MenuView): void => writeDevice(VIEW, view);

/** Small panels and low windows have no room for pictures. */
export const defaultMenuView = (width: number): MenuView =>
  (width > 0 && width < 720) || innerHeight < 700 ? 'compact' : 'grid';

export const nextMenuView = (view: MenuView): MenuView =>
  MENU_VIEWS[(MENU_VIEWS.indexOf(view) + 1) % MENU_VIEWS.length]!;

/** Undefined when nobody has chosen yet. */
export function readScanMode(): boolean | undefined {
  const stored = readDevice(SCAN);
  return stored === '1' ? true : stored === '0' ? false : undefined;
}

export const storeScanMode = (on: boolean | undefined): void =>
  writeDevice(SCAN, on === undefined ? null : on ? '1' : '0');

/** Whether categories come first and then what is in them; the usual way for fingers. */
export function prefersDrillNav(): boolean {
  const stored = readDevice(NAV);
  if (stored === 'drill' || stored === 'tabs') return stored === 'drill';
  return !desktopBridge()?.isDesktop && matchMedia('(pointer: coarse)').matches;
}

export const storeDrillNav = (on: boolean): void => writeDevice(NAV, on ? 'drill' : 'tabs');

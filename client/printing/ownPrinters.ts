import type { BusinessSettings } from '../../shared/businessSettings';
import { parseJsonObject } from '../../shared/json';
import { desktopBridge } from '../app/device/desktop';
import { getShellPref, isOnlineTill, setShellPref } from '../app/device/onlineTill';

const OWN = [
  'receipt_printer_name',
  'print_width_mm',
  'expo_printer_name',
  'kitchen_beep',
] as const satisfies (keyof BusinessSettings)[];
type OwnPrinters = Partial<Pick<BusinessSettings, (typeof OWN)[number]>>;

const KEPT = 'tavlin_own_printers';

/**
 * A printer's name means something on one machine alone, and the settings of a business with several branches are read by
 * the tills of all. So an online till in the desktop program keeps what is chosen there; until then the business's holds.
 */
export const isKeptHere = (setting: string): boolean =>
  isOnlineTill() && Boolean(desktopBridge()) && OWN.some(own => own === setting);

export const ownPrinters = (): OwnPrinters =>
  isKeptHere('receipt_printer_name') ? parseJsonObject(getShellPref(KEPT)) : {};

export const keepHere = (choice: object): void =>
  setShellPref(KEPT, JSON.stringify({ ...ownPrinters(), ...choice }));

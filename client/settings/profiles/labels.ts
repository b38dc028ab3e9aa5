import type { DeviceProfile, DeviceProfileFlag } from '../../../shared/deviceProfiles';
import { phrase } from '../../i18n/language';

export const LAYOUTS: Record<DeviceProfile['menu_view'], string> = {
  '': phrase('The screen decides'),
  grid: phrase('Grid'),
  pos: phrase('POS (large cards)'),
  compact: phrase('Compact (no images)'),
  scan: phrase('Barcode mode'),
};

/** What a profile can take off the cashier's bar. */
export const BAR_CONTROLS: { flag: DeviceProfileFlag; label: string; hint: string }[] = [
  {
    flag: 'show_sync_chip',
    label: phrase('Sync status chip'),
    hint: phrase('Off = it moves into the «More» menu instead of sitting on the bar.'),
  },
  { flag: 'show_clock', label: phrase('Clock'), hint: phrase('The time in the cashier bar.') },
  {
    flag: 'show_tables_button',
    label: phrase('Tables button'),
    hint: phrase('Hide it on a till that never serves the hall.'),
  },
  { flag: 'show_theme_toggle', label: phrase('Theme switch'), hint: phrase('Dark / light toggle.') },
  {
    flag: 'show_language_toggle',
    label: phrase('Language switch'),
    hint: phrase('Arabic / English toggle.'),
  },
];

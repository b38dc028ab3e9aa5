import { useSyncExternalStore } from 'react';
import { desktopBridge } from '../device/desktop';
import { onEvents, readDevice, writeDevice } from '../device/device';

const KEY = 'tavlin_osk';
const CHANGED = 'tavlin-osk-change';

export function setOnScreenKeyboardEnabled(on: boolean): void {
  writeDevice(KEY, on ? 'on' : 'off');
  dispatchEvent(new Event(CHANGED));
}

/** Counter tills have no keyboard of their own, so the desktop shell starts with this one. */
function isEnabled(): boolean {
  const chosen = readDevice(KEY);
  if (chosen === 'on' || chosen === 'off') return chosen === 'on';
  return desktopBridge()?.isDesktop === true;
}
const onChange = onEvents(CHANGED);

export const useOnScreenKeyboardEnabled = (): boolean => useSyncExternalStore(onChange, isEnabled);

import { desktopBridge } from '../device/desktop';
import { readDevice, writeDevice } from '../device/device';

const CHANGED = 'tavlin-osk-change';

/** Counter tills have no keyboard of their own, so the desktop shell starts with this one. */
export function isOnScreenKeyboardEnabled(): boolean {
  const chosen = readDevice('tavlin_osk');
  if (chosen === 'on' || chosen === 'off') return chosen === 'on';
  return desktopBridge()?.isDesktop === true;
}

export function setOnScreenKeyboardEnabled(on: boolean): void {
  writeDevice('tavlin_osk', on ? 'on' : 'off');
  dispatchEvent(new Event(CHANGED));
}

export function onKeyboardSwitched(listener: () => void): () => void {
  addEventListener(CHANGED, listener);
  return () => removeEventListener(CHANGED, listener);
}

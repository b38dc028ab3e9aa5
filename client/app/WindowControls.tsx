import { banner } from './banner';
import { desktopBridge } from './desktop';

const WindowMenu = banner(() => import('./WindowMenu'), 'WindowMenu');

/** Only the desktop shell has a window to control, so no tablet fetches the menu's code. */
export function WindowControls() {
  return desktopBridge()?.toggleFullScreen ? <WindowMenu /> : null;
}

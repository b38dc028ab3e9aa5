import { desktopBridge } from './desktop';
import { page } from './page';

const WindowMenu = page(() => import('./WindowMenu'), 'WindowMenu', null);

/** Only the desktop shell has a window to control, so no tablet fetches the menu's code. */
export function WindowControls() {
  return desktopBridge()?.toggleFullScreen ? <WindowMenu /> : null;
}

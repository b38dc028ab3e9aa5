import { desktopBridge } from '../device/desktop';
import { banner } from '../pages/banner';

const WindowMenu = banner(() => import('./menu/WindowMenu'), 'WindowMenu');

/** Only the desktop shell has a window to control, so no tablet fetches the menu's code. */
export function WindowControls() {
  return desktopBridge()?.toggleFullScreen ? <WindowMenu /> : null;
}

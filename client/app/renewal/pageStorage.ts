import { desktopBridge } from '../device/desktop';
import { isOnlineTill } from '../device/onlineTill';

/**
 * What outlives a page, for the same till alone. A browser gives each tab a session of its own, and gives it back after
 * a crash. A program of our own has one till, and its page begins a new session when the program starts again.
 */
const storage = () => (desktopBridge() || isOnlineTill() || isInAndroidApp() ? localStorage : sessionStorage);

/** Android names a page's view inside another app so. */
const isInAndroidApp = () => /; wv\)/.test(globalThis.navigator?.userAgent);

export function readFromPage(key: string): string | null {
  try {
    return storage().getItem(key);
  } catch {
    return null;
  }
}

/** Without a value the key is forgotten. Answers whether the next page will find it so. */
export function leaveToPage(key: string, value: string | null): boolean {
  try {
    if (value === null) storage().removeItem(key);
    else storage().setItem(key, value);
    return true;
  } catch {
    return false; // full or forbidden
  }
}

/** An iPad calls itself a Mac; no Mac has a touch screen. */
export function isIos(): boolean {
  const { userAgent, maxTouchPoints } = navigator;
  return /iPhone|iPad|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1);
}

export const STANDALONE = '(display-mode: standalone), (display-mode: minimal-ui)';

/** The page was opened from the home screen. Only then does an iPhone deliver alerts. */
export const runsInstalled = (): boolean =>
  ('standalone' in navigator && navigator.standalone === true) || matchMedia(STANDALONE).matches;

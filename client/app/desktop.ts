/** What the desktop shell offers to the pages it opens. */
export type DesktopBridge = { isDesktop: true };

/** Missing in a plain browser. */
export function desktopBridge(): DesktopBridge | undefined {
  return (globalThis as { desktopBridge?: DesktopBridge }).desktopBridge;
}

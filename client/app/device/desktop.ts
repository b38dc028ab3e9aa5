import type { DesktopBridge } from '../../../shared/desktopBridge';

export type { DesktopBridge, LastCrash } from '../../../shared/desktopBridge';

/** Missing in a plain browser. */
export function desktopBridge(): DesktopBridge | undefined {
  return (globalThis as { desktopBridge?: DesktopBridge }).desktopBridge;
}

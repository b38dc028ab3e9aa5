import { isDamage } from '../db/damage';

/** A damaged shop is no obstacle: it may be the reason for the restore. */
export function ifReadable<T>(read: () => T): T | undefined {
  try {
    return read();
  } catch (error) {
    if (!isDamage(error)) throw error;
    console.warn(`[Restore] the replaced shop is damaged: ${(error as Error).message}`);
    return undefined;
  }
}

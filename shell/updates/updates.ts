import type { UpdateIdleReply } from '../../shared/desktopBridge';
import type { EventName } from '../bridge/messages';
import { type Download, downloadUpdate, isIntact } from './feed';

const FIRST_CHECK_AFTER_MS = 30_000;
const CHECK_EVERY_MS = 4 * 3_600_000;
const IDLE_QUERY_EVERY_MS = 5 * 60_000;
/** For shops that never close their shift. */
const BOOT_WINDOW_MS = 15 * 60_000;

export type UpdateSetting = {
  feed: string;
  version: string;
  /** For the download. */
  folder: string;
  bootTime: number;
  tellMainWindow(name: EventName, payload?: unknown): void;
  /** Starts the installer and quits. */
  install(path: string): Promise<void>;
};

/**
 * Downloads in the background and installs when the cashier's page says that the till is free. Never on quit: a
 * till that quits is being switched off, and half an installation leaves no program.
 */
export function createUpdates({ feed, version, folder, bootTime, tellMainWindow, install }: UpdateSetting) {
  let waiting: Download | null = null;
  let installing = false;

  function start(): void {
    setTimeout(check, FIRST_CHECK_AFTER_MS).unref();
    setInterval(check, CHECK_EVERY_MS).unref();
    setInterval(askIfIdle, IDLE_QUERY_EVERY_MS).unref();
  }

  async function check(): Promise<void> {
    try {
      const download = await downloadUpdate(feed, waiting?.version ?? version, folder);
      if (!download) return;
      waiting = download;
      console.log(`[update] ${download.version} is downloaded`);
      tellMainWindow('update-ready', { version: download.version });
      askIfIdle();
    } catch (error) {
      console.warn(`[update] ${(error as Error).message}`);
    }
  }

  function askIfIdle(): void {
    if (waiting && !installing) tellMainWindow('update-idle-query');
  }

  async function hearIdleReply({ cartEmpty, shiftOpen }: Partial<UpdateIdleReply>): Promise<void> {
    const justStarted = Date.now() - bootTime < BOOT_WINDOW_MS;
    if (cartEmpty !== true || (shiftOpen !== false && !justStarted)) return;
    await installNow(shiftOpen === false ? '(no open shift)' : '(open shift, boot window)');
  }

  async function installNow(why: string): Promise<{ success: boolean; reason?: string }> {
    if (!waiting) return { success: false, reason: 'no update downloaded' };
    if (installing) return { success: true };
    installing = true;
    try {
      // Once more: it may have lain on the disk for days.
      if (!(await isIntact(waiting))) throw new Error('the downloaded update is damaged');
      console.log(`[update] installing ${waiting.version} ${why}`);
      await install(waiting.path);
      return { success: true };
    } catch (error) {
      console.warn(`[update] ${(error as Error).message}`);
      waiting = null;
      installing = false;
      return { success: false, reason: (error as Error).message };
    }
  }

  return {
    start,
    check,
    hearIdleReply,
    state: () => waiting && { version: waiting.version },
    restart: () => installNow('(asked for)'),
  };
}

import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { app } from 'electron';
import electronUpdater from 'electron-updater';
import type { Updater } from '../platform';

/**
 * Reads the feed that the installer was packed with, and takes only an installer with the feed's checksum and, where
 * ours was signed, our signature. A program that was packed without a feed has no updater.
 */
export function openUpdater(): Updater | undefined {
  if (!app.isPackaged || !existsSync(join(process.resourcesPath, 'app-update.yml'))) return;
  const { autoUpdater } = electronUpdater;
  autoUpdater.autoInstallOnAppQuit = false;
  return {
    onDownloaded: hear => autoUpdater.on('update-downloaded', ({ version }) => hear(version)),
    async check() {
      await (await autoUpdater.checkForUpdates())?.downloadPromise;
    },
    installAndRelaunch: () => autoUpdater.quitAndInstall(true, true),
  };
}

import type { BrowserWindow } from 'electron';
import type { PageHolder } from '../platform';

export const ISOLATED = { contextIsolation: true, sandbox: true, nodeIntegration: false, devTools: false };

export const pageHolder = (window: BrowserWindow): PageHolder => ({
  run: async script => window.webContents.executeJavaScript(script),
  print: (deviceName, pageSize) =>
    new Promise(resolve => {
      // Never the driver's own margins: they move the sheet in while it keeps its full width.
      const margins = { marginType: 'none' } as const;
      window.webContents.print(
        { silent: true, printBackground: true, deviceName, margins, pageSize },
        (success, reason) => resolve(success ? { success } : { success, reason }),
      );
    }),
  close() {
    if (!window.isDestroyed()) window.destroy();
  },
});

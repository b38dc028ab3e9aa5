import { setTimeout as sleep } from 'node:timers/promises';
import { BrowserWindow } from 'electron';
import type { SheetWindow } from '../platform';
import { ISOLATED, pageHolder } from './pageHolder';

export async function openSheetWindow(width: number, height: number): Promise<SheetWindow> {
  const window = new BrowserWindow({
    width,
    height,
    useContentSize: true,
    show: false,
    frame: false,
    skipTaskbar: true,
    backgroundColor: '#ffffff',
    // A hidden window that is throttled gives blank frames, and a stored partition grows with every ticket.
    webPreferences: { ...ISOLATED, backgroundThrottling: false, partition: 'print-scratch' },
  });
  const page = window.webContents;
  page.on('will-navigate', event => event.preventDefault());
  page.setWindowOpenHandler(() => ({ action: 'deny' }));
  await window.loadURL('data:text/html;charset=utf-8,').catch(error => {
    window.destroy();
    throw error;
  });

  return {
    ...pageHolder(window),
    async emulatePrintMedia() {
      page.debugger.attach();
      await page.debugger.sendCommand('Emulation.setEmulatedMedia', { media: 'print' });
    },
    setZoom: async factor => page.setZoomFactor(factor),
    resize: async (width, height) => window.setContentSize(width, height),
    height: () => window.getContentBounds().height,
    awaitPaint: ms => sleep(ms),
    async capture(width) {
      const frame = (await page.capturePage()).resize({ width });
      return { ...frame.getSize(), data: frame.toBitmap(), order: 'bgra' };
    },
  };
}

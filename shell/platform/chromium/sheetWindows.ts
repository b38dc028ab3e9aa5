import type { SheetWindow } from '../platform';
import { type Browser, chromiumFlags, launchBrowser } from './browser';
import type { FilePrinters } from './filePrinters';
import { pageHolder } from './pageHolder';
import { decodePng } from './png';

/** Empty pages that wait, so that a sale's ticket and receipt need not start their own. */
const SPARE_PAGES = 2;
const FLAGS = [
  '--headless',
  '--disable-gpu',
  '--disable-lcd-text',
  '--hide-scrollbars',
  '--force-device-scale-factor=2',
];

/** Hidden windows are pages of a second Chromium that shows nothing. One that has ended is started again. */
export function createSheetWindows(profile: string, printers: FilePrinters, onEnded: (code: number) => void) {
  let running: Promise<Browser> | undefined;
  let spare: ReturnType<typeof newPage>[] = [];
  let open = 0;

  function forget() {
    running = undefined;
    spare = [];
  }

  async function launch() {
    // Nobody debugs this one, whoever looks into the cashier's.
    const flags = chromiumFlags(profile).filter(flag => !/^--(remote-debugging|screen-info)/.test(flag));
    const browser = await launchBrowser([...flags, ...FLAGS]).catch(error => {
      forget();
      throw error;
    });
    browser.ended.then(onEnded).finally(forget);
    return browser;
  }

  async function newPage() {
    running ??= launch();
    const browser = await running;
    const { browserContextId } = await browser.call('Target.createBrowserContext');
    const { targetId } = await browser.call('Target.createTarget', { url: 'about:blank', browserContextId });
    return { browser, browserContextId, targetId, page: await browser.attach(targetId) };
  }

  function prepare() {
    while (spare.length < SPARE_PAGES) {
      const page = newPage();
      page.catch(() => {}); // whoever takes it hears of it
      spare.push(page);
    }
  }

  async function openSheetWindow(width: number, height: number): Promise<SheetWindow> {
    const { browser, browserContextId, targetId, page } = await (spare.shift() ?? newPage());
    const view = { width, height, zoom: 1 };
    function show(change: Partial<typeof view>) {
      const { width, height, zoom } = Object.assign(view, change);
      const size = { width: Math.round(width / zoom), height: Math.ceil(height / zoom) };
      return page.command('Emulation.setDeviceMetricsOverride', {
        ...size,
        deviceScaleFactor: zoom,
        mobile: false,
      });
    }
    await show({});
    open++;
    return {
      ...pageHolder(browser, targetId, page, printers),
      emulatePrintMedia: () => page.command('Emulation.setEmulatedMedia', { media: 'print' }),
      setZoom: zoom => show({ zoom }),
      resize: (width, height) => show({ width, height }),
      height: () => view.height,
      awaitPaint: async () => {}, // a screenshot paints first
      async capture() {
        const { data } = await page.call('Page.captureScreenshot', { optimizeForSpeed: true });
        return decodePng(Buffer.from(data, 'base64'));
      },
      close() {
        open--;
        browser.command('Target.disposeBrowserContext', { browserContextId }).catch(() => {});
        // Not at once: the sale's other sheets are still being drawn.
        setTimeout(prepare, 300).unref();
      },
    };
  }

  return { prepare, openSheetWindow, count: () => open };
}

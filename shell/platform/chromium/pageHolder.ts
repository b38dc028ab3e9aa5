import type { PageHolder } from '../platform';
import type { Browser, Session } from './browser';
import type { FilePrinters } from './filePrinters';

const MICROMETRES_PER_INCH = 25_400;

export function pageHolder(
  browser: Browser,
  targetId: string,
  page: Session,
  printers: FilePrinters,
): PageHolder {
  return {
    async run<T>(expression: string) {
      const asked = { expression, awaitPromise: true, returnByValue: true };
      const { result, exceptionDetails: failure } = await page.call('Runtime.evaluate', asked);
      if (failure) throw new Error(failure.exception?.description ?? failure.text);
      return result.value as T;
    },
    async print(deviceName, { width, height }) {
      const { data } = await page.call('Page.printToPDF', {
        paperWidth: width / MICROMETRES_PER_INCH,
        paperHeight: height / MICROMETRES_PER_INCH,
        printBackground: true,
        marginTop: 0,
        marginBottom: 0,
        marginLeft: 0,
        marginRight: 0,
      });
      return printers.keep(deviceName, Buffer.from(data, 'base64'), 'pdf');
    },
    close: () => void browser.command('Target.closeTarget', { targetId }).catch(() => {}),
  };
}

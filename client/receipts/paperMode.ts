import { desktopBridge } from '../app/device/desktop';
import { readDevice, writeDevice } from '../app/device/device';
import { isOnlineTill } from '../app/device/onlineTill';
import { isThinEngine } from '../app/device/thinEngine';

export type PaperMode = 'thermal' | 'a4';

const RECEIPT_PAPER = 'tavlin_receipt_paper';

/** What this device prints its receipts on. A plain browser mostly has an office printer. */
export function receiptPaperMode(): PaperMode {
  const chosen = readDevice(RECEIPT_PAPER);
  if (chosen === 'thermal' || chosen === 'a4') return chosen;
  return isPlainBrowser() ? 'a4' : 'thermal';
}

export const setReceiptPaperMode = (mode: PaperMode): void => writeDevice(RECEIPT_PAPER, mode);

/** The other ways to print know only rolls, whatever was once chosen. */
export const isA4ReceiptMode = (): boolean => isPlainBrowser() && receiptPaperMode() === 'a4';

const isPlainBrowser = () => !desktopBridge() && !isThinEngine() && !isOnlineTill();

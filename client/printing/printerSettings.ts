import type { BusinessSettings } from '../../shared/businessSettings';
import { PRINT_WIDTH, readPrintWidth } from '../../shared/printing/width';
import { api } from '../app/api';

let lastKnown: Partial<BusinessSettings> = {};
let reading: Promise<void> | undefined;

/** Read for each print, once for those that start together. While they cannot be read, the last ones hold. */
export async function printerSettings(): Promise<{ receiptPrinter: string; widthMm: number }> {
  reading ??= api.get<BusinessSettings | null>('/api/business-settings', { within: 2000 }).then(reply => {
    if (reply.ok && reply.data) lastKnown = reply.data;
    reading = undefined;
  });
  await reading;
  return {
    receiptPrinter: lastKnown.receipt_printer_name ?? '',
    widthMm: readPrintWidth(lastKnown.print_width_mm) ?? PRINT_WIDTH.usual,
  };
}

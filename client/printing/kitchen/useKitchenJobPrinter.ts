import { useEffect } from 'react';
import { pollInterval, useLiveEvents } from '../../app/live/useLiveEvents';
import { shopOnReceipt } from '../../receipts/shopOnReceipt';
import { drawReceipt } from '../drawReceipt';
import { shopPrintSettings } from '../printerSettings';
import { printTransport } from '../transports';
import { createJobPrinter } from './jobPrinter';

const POLL = 5000;

/** One for the page, however often it is mounted: it remembers what has printed. */
let jobPrinter: ReturnType<typeof createJobPrinter> | undefined;

export async function printDueJobs(orderId?: string): Promise<void> {
  const printers = (await printTransport().catch(() => undefined))?.kitchen;
  if (!printers) return;
  jobPrinter ??= createJobPrinter(printers, async receipt =>
    drawReceipt({
      items: [],
      total: 0,
      tax: 0,
      finalTotal: 0,
      ...shopOnReceipt(await shopPrintSettings()),
      ...receipt,
    }),
  );
  await jobPrinter(orderId);
}

/** Keeps printing what waiters, tablets and guests order for the kitchen. */
export function useKitchenJobPrinter(): void {
  const every = pollInterval(useLiveEvents(['print-jobs'], printDueJobs), POLL);
  useEffect(() => {
    printDueJobs();
    const timer = setInterval(printDueJobs, every);
    return () => clearInterval(timer);
  }, [every]);
}

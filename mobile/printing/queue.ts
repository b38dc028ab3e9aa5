import { setTimeout as sleep } from 'node:timers/promises';
import { inPrinterQueue } from '../../server/printing/printerQueue';
import { REFUSED_MS } from '../../server/printing/sendOverTcp';
import type { SentJob } from '../../shared/printing/printers';
import { type PrinterAddress, printerAddressKey } from '../../shared/printing/printers';
import { sendToBluetooth } from './bluetooth';
import type { SendFailure } from './failure';
import { sendToPrinter } from './network';

const RETRY_AFTER_MS = 1500;

/** Sends one job. It is tried again only when none of it can be on paper. */
export function dispatch(target: PrinterAddress, buffer: Uint8Array, delayMs: number): Promise<SentJob> {
  const until = performance.now() + REFUSED_MS;
  const attempt = () =>
    target.transport === 'bt'
      ? sendToBluetooth({ address: target.bt_address, buffer, delayMs })
      : sendToPrinter({ host: target.host, port: target.port, buffer, until });
  return inPrinterQueue(printerAddressKey(target), () =>
    attempt().catch(async (failure: SendFailure) => {
      if (!failure.mayRetry) throw failure;
      await sleep(RETRY_AFTER_MS);
      return { ...(await attempt()), retried: true };
    }),
  );
}

import type {
  BluetoothDevice,
  BluetoothDiagnosis,
  KitchenPrinterTarget,
  LoggedPrintJob,
  PrintedReply,
  PrintJobRecord,
  PrintTestRequest,
  RasterPrintJob,
  ReceiptPrinterTarget,
  SentJob,
  SheetPrintedReply,
} from '../../../shared/printing/printers';
import { api, LONG_WORK, type Reply } from '../../app/api';
import { toBase64 } from './base64';
import { PrinterError, type RasterPrinters } from './rasterPrinters';

/** The thin engine keeps the printers, builds their jobs and sends them. */
export const thinPrinters: RasterPrinters = {
  getReceiptPrinterConfig: () => answerOf(api.get<ReceiptPrinterTarget>('/api/mobile/printer')),
  saveReceiptPrinterConfig: patch =>
    answerOf(api.post<ReceiptPrinterTarget, Partial<ReceiptPrinterTarget>>('/api/mobile/printer', patch)),
  listKitchenPrinterTargets: () => listOf(api.get<KitchenPrinterTarget[]>('/api/mobile/printer/targets')),
  saveKitchenPrinterTarget: target =>
    listOf(api.post<KitchenPrinterTarget[], KitchenPrinterTarget>('/api/mobile/printer/targets', target)),
  fetchBluetoothPrinters: () => listOf(api.get<BluetoothDevice[]>('/api/mobile/printer/bluetooth-devices')),

  async sendRaster(bitmap, options) {
    const job: RasterPrintJob = { ...bitmap, data: toBase64(bitmap.data), ...options };
    await answerOf(
      api.post<SheetPrintedReply, RasterPrintJob>('/api/mobile/print', job, { within: LONG_WORK }),
    );
  },
  async testPrintRaster(address = {}) {
    await answerOf(api.post<PrintedReply, PrintTestRequest>('/api/mobile/print/test', address));
  },
  async kickDrawerRaster() {
    await answerOf(api.post<SentJob>('/api/mobile/print/kick', {}));
  },

  async lastPrintJob() {
    const reply = await api.get<PrintJobRecord | null>('/api/mobile/printer/last-job');
    return reply.ok && reply.data?.bytes ? reply.data : null;
  },
  printJobHistory: () => listOf(api.get<LoggedPrintJob[]>('/api/mobile/printer/jobs')).catch(() => []),
};

async function answerOf<T>(request: Promise<Reply<T>>): Promise<T> {
  const reply = await request;
  if (reply.ok) return reply.data;
  const message = reply.data.error || reply.status === 0 ? reply.error : `HTTP ${reply.status}`;
  throw new PrinterError(message, reply.code, reply.data.diag as BluetoothDiagnosis | undefined);
}

async function listOf<T>(request: Promise<Reply<T[]>>): Promise<T[]> {
  const list = await answerOf(request);
  return Array.isArray(list) ? list : [];
}

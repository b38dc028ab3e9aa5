import type {
  BluetoothDiagnosis,
  LoggedPrintJob,
  PrintJobRecord,
  RasterPrintJob,
} from '../../../shared/printing/printers';
import { api, type Reply } from '../../app/api';
import { toBase64 } from './base64';
import { PrinterError, type RasterPrinters } from './rasterPrinters';

/** The thin engine keeps the printers, builds their jobs and sends them. */
export const thinPrinters: RasterPrinters = {
  getReceiptPrinterConfig: () => answerOf(api.get('/api/mobile/printer')),
  saveReceiptPrinterConfig: patch => answerOf(api.post('/api/mobile/printer', patch)),
  listKitchenPrinterTargets: () => listOf(api.get('/api/mobile/printer/targets')),
  saveKitchenPrinterTarget: target => listOf(api.post('/api/mobile/printer/targets', target)),
  fetchBluetoothPrinters: () => listOf(api.get('/api/mobile/printer/bluetooth-devices')),

  sendRaster(bitmap, options) {
    const job: RasterPrintJob = { ...bitmap, data: toBase64(bitmap.data), ...options };
    return answerOf(api.post('/api/mobile/print', job));
  },
  testPrintRaster: (address = {}) => answerOf(api.post('/api/mobile/print/test', address)),
  kickDrawerRaster: () => answerOf(api.post('/api/mobile/print/kick', {})),

  async lastPrintJob() {
    const reply = await api.get<PrintJobRecord | null>('/api/mobile/printer/last-job');
    return reply.ok && reply.data?.bytes ? reply.data : null;
  },
  printJobHistory: () => listOf<LoggedPrintJob>(api.get('/api/mobile/printer/jobs')).catch(() => []),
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

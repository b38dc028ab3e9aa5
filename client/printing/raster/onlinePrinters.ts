import { parseJson } from '../../../shared/json';
import { buildDrawerKick, buildRasterJob, buildTextTest } from '../../../shared/printing/jobs';
import {
  isPrinterConfigured,
  JOB_LOG_MAX,
  type KitchenPrinterTarget,
  type LoggedPrintJob,
  NO_RECEIPT_PRINTER,
  PRINTER_PORT,
  type PrinterAddress,
  type PrintJobRecord,
  type ReceiptPrinterTarget,
} from '../../../shared/printing/printers';
import { getShellPref, setShellPref } from '../../app/device/onlineTill';
import { toBase64 } from './base64';
import { type BridgeResult, callPrintBridge, callPrintBridgeWithRetry } from './printBridge';
import { PrinterError, type RasterPrinters } from './rasterPrinters';

type OnlineTillPrinterConfig = {
  receipt: ReceiptPrinterTarget;
  targets: Record<string, KitchenPrinterTarget>;
};

const PRINTERS = 'tavlin_online_printers';
const BLUETOOTH_CHUNK = 1024;

let lastJob: PrintJobRecord | null = null;
let jobLog: LoggedPrintJob[] = [];

/** An online till has no server beside it: the page keeps the printers and hands their bytes to the Android host. */
export const onlinePrinters: RasterPrinters = {
  getReceiptPrinterConfig: async () => stored().receipt,
  saveReceiptPrinterConfig: async patch => store({ receipt: { ...stored().receipt, ...patch } }).receipt,
  listKitchenPrinterTargets: async () => Object.values(stored().targets),
  saveKitchenPrinterTarget: async target =>
    Object.values(store({ targets: { ...stored().targets, [target.device_name]: target } }).targets),

  async fetchBluetoothPrinters() {
    const result = await callPrintBridge((bridge, id) => bridge.listBluetooth(id));
    return orThrow(result, 'Bluetooth unavailable').devices ?? [];
  },

  async sendRaster(bitmap, { deviceName, openDrawer, beep } = {}) {
    const target = targetOf(deviceName);
    const slow = target.transport === 'bt';
    const doubleHeight = slow && !deviceName && Boolean(stored().receipt.bt_fast);
    const started = Date.now();
    const job = buildRasterJob(bitmap, { openDrawer, beep, skipBlankRuns: slow, wake: slow, doubleHeight });
    const encodeMs = Date.now() - started;

    const result = await send(target, job);
    const record = {
      ...recordOf(target, job, result),
      kind: deviceName ? 'ticket' : 'receipt',
      encodeMs,
    } as const;
    const failure = !result.ok && { error: result.error ?? '', code: result.code || 'io' };
    jobLog = [{ ...record, ok: result.ok, device: deviceName ?? '', ...failure }, ...jobLog].slice(
      0,
      JOB_LOG_MAX,
    );
    orThrow(result, 'تعذّرت الطباعة.');
    lastJob = record;
  },

  async testPrintRaster(target = targetOf()) {
    const job = buildTextTest(undefined, { wake: target.transport === 'bt' });
    const result = orThrow(await send(target, job), 'تعذّرت الطباعة التجريبية.');
    lastJob = { ...recordOf(target, job, result), kind: 'test', encodeMs: 0 };
  },

  async kickDrawerRaster() {
    const target = targetOf();
    orThrow(await send(target, buildDrawerKick({ wake: target.transport === 'bt' })), 'تعذّر فتح الدرج.');
  },

  lastPrintJob: async () => lastJob,
  printJobHistory: async () => jobLog,
};

function stored(): OnlineTillPrinterConfig {
  const { receipt, targets } = (parseJson(getShellPref(PRINTERS)) ?? {}) as Partial<OnlineTillPrinterConfig>;
  return { receipt: { ...NO_RECEIPT_PRINTER, ...receipt }, targets: { ...targets } };
}

function store(change: Partial<OnlineTillPrinterConfig>): OnlineTillPrinterConfig {
  const config = { ...stored(), ...change };
  setShellPref(PRINTERS, JSON.stringify(config));
  return config;
}

function targetOf(deviceName?: string): PrinterAddress {
  const { receipt, targets } = stored();
  const target = deviceName ? targets[deviceName] : receipt;
  if (!target) throw new PrinterError(`لا توجد طابعة مضبوطة على هذا الجهاز باسم «${deviceName}».`);
  if (!isPrinterConfigured(target)) throw new PrinterError('لا توجد طابعة مضبوطة على هذا الجهاز.');
  return target;
}

function send({ transport, host = '', port, bt_address = '' }: PrinterAddress, job: Uint8Array) {
  const base64 = toBase64(job);
  const delay = stored().receipt.bt_chunk_delay_ms || 0;
  return callPrintBridgeWithRetry((bridge, id) =>
    transport === 'bt'
      ? bridge.sendBluetooth(id, bt_address, base64, BLUETOOTH_CHUNK, delay)
      : bridge.sendLan(id, host, port || PRINTER_PORT, base64),
  );
}

function recordOf({ transport = 'lan' }: PrinterAddress, job: Uint8Array, result: BridgeResult) {
  const sent: Partial<BridgeResult> = result.ok ? result : {};
  return {
    at: new Date().toISOString(),
    transport,
    bytes: sent.bytes ?? job.length,
    ms: sent.ms ?? null,
    connectMs: sent.connectMs ?? null,
    writeMs: sent.writeMs ?? null,
    reused: Boolean(sent.reused),
    retried: Boolean(sent.retried),
    lingered: Boolean(sent.lingered),
  };
}

function orThrow(result: BridgeResult, failure: string): BridgeResult {
  if (!result.ok) throw new PrinterError(result.error || failure, result.code);
  return result;
}

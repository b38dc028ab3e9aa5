import type {
  BluetoothDevice,
  BluetoothDiagnosis,
  KitchenPrinterTarget,
  LoggedPrintJob,
  PrinterAddress,
  PrintJobRecord,
  ReceiptPrinterTarget,
} from '../../../shared/printing/printers';
import type { SheetBitmap } from './rasterize';

/** A device's own printers. What fails rejects with a `PrinterError`, whose message is meant for the cashier. */
export type RasterPrinters = {
  getReceiptPrinterConfig(): Promise<ReceiptPrinterTarget>;
  saveReceiptPrinterConfig(patch: Partial<ReceiptPrinterTarget>): Promise<ReceiptPrinterTarget>;
  listKitchenPrinterTargets(): Promise<KitchenPrinterTarget[]>;
  /** Answers all of them. */
  saveKitchenPrinterTarget(target: KitchenPrinterTarget): Promise<KitchenPrinterTarget[]>;
  fetchBluetoothPrinters(): Promise<BluetoothDevice[]>;
  /** To the receipt printer, unless a kitchen printer is named. */
  sendRaster(bitmap: SheetBitmap, options?: SendOptions): Promise<void>;
  /** Without an address, on the receipt printer. */
  testPrintRaster(address?: PrinterAddress): Promise<void>;
  kickDrawerRaster(): Promise<void>;
  /** The last one that came out. Never rejects. */
  lastPrintJob(): Promise<PrintJobRecord | null>;
  /** The newest first. Never rejects. */
  printJobHistory(): Promise<LoggedPrintJob[]>;
};

/** What has the same `id` prints once, where something outlives the page that remembers it. */
type SendOptions = { deviceName?: string; openDrawer?: boolean; beep?: boolean; id?: string };

export class PrinterError extends Error {
  constructor(
    message: string,
    readonly code?: string,
    readonly diag?: BluetoothDiagnosis,
  ) {
    super(message);
  }
}

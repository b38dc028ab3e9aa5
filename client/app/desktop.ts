import type { CustomerDisplaySnapshot } from '../../shared/customerDisplay';

/** One line of a sheet: column titles and their values, the same titles in the same order on every line. */
export type ExcelRow = Record<string, string | number | null | undefined>;

/** What the desktop shell offers to the pages it opens. */
export type DesktopBridge = {
  isDesktop: true;
  /** Asks where to save, then writes the workbook; the reason 'canceled' when the person closed the dialog. */
  exportExcel?: (
    rows: ExcelRow[],
    fileName: string,
  ) => Promise<{ success: boolean; filePath?: string; reason?: string }>;
  customerDisplayState?: () => Promise<{ open: boolean }>;
  sendCustomerDisplay?: (snapshot: CustomerDisplaySnapshot) => void;
  toggleCustomerDisplay?: () => Promise<{ open: boolean }>;
  listPrinters?: () => Promise<{ name: string; displayName: string; isDefault: boolean }[]>;
  /** Through the named printer; '' is the system's own choice. */
  openCashDrawer?: (printer: string) => Promise<{ success: boolean; reason?: string }>;
  windowState?: () => Promise<{ fullScreen: boolean }>;
  toggleFullScreen?: () => Promise<{ fullScreen: boolean }>;
  minimizeWindow?: () => Promise<void>;
  quitApp?: () => Promise<void>;
  /** Tells the shell whether a downloaded update may restart it now; gives back how to stop answering. */
  onUpdateIdleQuery?: (answer: () => { cartEmpty: boolean; shiftOpen: boolean }) => () => void;
  getLastCrash?: () => Promise<LastCrash | null>;
  /** The new version that is downloaded and waits; null while there is none. */
  getUpdateState?: () => Promise<{ version?: string } | null>;
  /** Answers how to stop listening. */
  onUpdateReady?: (listener: () => void) => () => void;
  restartToUpdate?: () => void;
};

/** How the program last ended when it ended badly. */
export type LastCrash = { ts: string; kind: string; message: string; stack?: string };

/** Missing in a plain browser. */
export function desktopBridge(): DesktopBridge | undefined {
  return (globalThis as { desktopBridge?: DesktopBridge }).desktopBridge;
}

import type { DesktopPrintResult, InstalledPrinter } from '../../shared/desktopBridge';
import type { Pixels } from '../../shared/printing/ink';
import type { EventName, PageStart } from '../bridge/messages';

/** All that the shell needs of the desktop it runs on. */
export type Platform = {
  version: string;
  folders: { userData: string; documents: string };

  /** false in a second launch; the first one hears of it. */
  takeInstanceLock(onSecondLaunch: () => void): Promise<boolean>;
  ready(): Promise<void>;
  onQuit(cleanUp: () => void): void;
  /** Closes the windows first. Closing the last window does the same. */
  quit(): void;
  /** At once. */
  exit(code: number): void;
  /** Ends at once, and starts again. */
  relaunch(code: number): void;

  /** The first one that is not the primary. */
  secondDisplay(): Promise<Bounds | null>;
  openWindow(options: WindowOptions): Promise<ShellWindow>;
  /** Empty, hidden, without the bridge, and nothing of it is stored. */
  openSheetWindow(width: number, height: number): Promise<SheetWindow>;

  /** Ends when it was dismissed. */
  showError(title: string, text: string): Promise<void>;
  chooseFolder(title: string): Promise<string | null>;
  chooseFile(
    title: string,
    proposed: string,
    type: { name: string; extension: string },
  ): Promise<string | null>;

  /** null while nobody can say. */
  listPrinters(): Promise<InstalledPrinter[] | null>;
  /** The installed printers that stand on the network. Rejects when they cannot be read. */
  readNetworkTargets(): Promise<Record<string, NetworkTarget>>;
  /** Missing on a system without one. */
  spooler?: Spooler;
  /** Missing where no installed program could be replaced. */
  updater?: Updater;

  usage(): Promise<{ windows: number; procs: { type: string; pid: number; cpu: number; wsKB: number }[] }>;
  onChildProcessGone(hear: (gone: ProcessEnd & { type: string; name: string }) => void): void;
};

export type Bounds = { x?: number; y?: number; width: number; height: number };
export type ProcessEnd = { reason: string; exitCode: number };
export type NetworkTarget = { ip: string; port: number };

export type WindowOptions = {
  title: string;
  bounds: Bounds;
  fullScreen: boolean;
  frame: boolean;
  background: string;
  icon?: string;
  /** Asked before each page load. The page cannot leave `origin`, and no other origin is heard. */
  pageStart(): PageStart;
  onRequest(name: string, payload: unknown): Promise<unknown>;
  onLoaded?(): void;
  /** Of the whole page; a load that another one replaced has not failed. */
  onLoadFailed?(description: string): void;
  onPageGone(end: ProcessEnd & { url: string }): void;
  onClosed(): void;
};

/** Something that shows a page. */
export type PageHolder = {
  /** Answers the value of the script, once it is there. */
  run<T>(script: string): Promise<T>;
  /** Through the printer's driver, without a dialog. A wedged driver never answers. */
  print(deviceName: string, pageSize: PageSize): Promise<DesktopPrintResult>;
  close(): void;
};

/** In micrometres. */
export type PageSize = { width: number; height: number };

export type ShellWindow = PageHolder & {
  load(url: string): Promise<void>;
  reload(): void;
  send(name: EventName, payload?: unknown): void;
  isFullScreen(): Promise<boolean>;
  setFullScreen(on: boolean): Promise<void>;
  minimize(): Promise<void>;
  /** Also when it is minimised. */
  bringToFront(): void;
};

export type SheetWindow = PageHolder & {
  emulatePrintMedia(): Promise<void>;
  setZoom(factor: number): Promise<void>;
  /** Only a wish: the system may keep a window smaller. */
  resize(width: number, height: number): Promise<void>;
  height(): number;
  /** Gives a change up to so long to be painted, where the platform cannot tell when it is. */
  awaitPaint(ms: number): Promise<void>;
  /** What the window shows, at that width. */
  capture(width: number): Promise<Pixels>;
};

/** Hands bytes to an installed printer as they are, past its driver. */
export type Spooler = {
  /** Does the slow preparations now, so that no sale waits for them. */
  start(): void;
  /** Never rejects. */
  send(printer: string, job: Uint8Array, timeoutMs: number): Promise<DesktopPrintResult>;
  stop(reason: string): void;
};

/** Finds, downloads and proves the program's newer versions. */
export type Updater = {
  /** `hear` is told of a version once it lies whole on the disk. */
  onDownloaded(hear: (version: string) => void): void;
  /** Ends when there is nothing newer, or when that is downloaded. */
  check(): Promise<void>;
  /** Quits, installs without a question and starts the new version. */
  installAndRelaunch(): void;
};

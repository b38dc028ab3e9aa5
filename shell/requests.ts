import type { ExcelRow } from '../shared/workbook';
import type { createDeviceId } from './deviceId';
import type { DiagLog } from './diagnostics/log';
import type { Platform } from './platform/platform';
import type { createPrinting } from './printing/printing';
import type { createUpdates } from './updates/updates';
import type { Caller, Site, Windows } from './windows';
import { exportExcel } from './workbook';

type Services = {
  platform: Platform;
  log: DiagLog;
  windows: Windows;
  printing: ReturnType<typeof createPrinting>;
  updates: ReturnType<typeof createUpdates>;
  /** Only an online till has one. */
  deviceId?: ReturnType<typeof createDeviceId>;
};

type Fields = Record<string, unknown>;
type Answer = (fields: Fields, caller: Caller, payload: unknown) => unknown;

/** What the shell answers its pages. The page may be a remote one, so nothing that it sends is trusted. */
const answersOf = ({ platform, log, windows, printing, updates, deviceId }: Services) =>
  ({
    'list-printers': ({ refresh }) => printing.listPrinters({ refresh: refresh === true }),
    'print-ticket': ({ deviceName, html, beep, widthMm, id }) =>
      printing.printTicket({
        deviceName: text(deviceName),
        html: text(html),
        beep: beep === true,
        widthMm,
        id: text(id),
      }),
    'print-receipt': ({ deviceName, widthMm }) =>
      printing.printReceipt(windows.main(), { deviceName: text(deviceName), widthMm }),
    'open-cash-drawer': ({ deviceName }) => printing.openCashDrawer(text(deviceName)),

    'customer-display-update': (_, { isMain }, snapshot) => isMain && windows.showToCustomer(snapshot),
    'customer-display-state': () => ({ open: windows.isDisplayOpen() }),
    async 'customer-display-toggle'() {
      await windows.toggleDisplay();
      return { open: windows.isDisplayOpen() };
    },

    'window-state': async (_, { window }) => ({ fullScreen: (await window?.isFullScreen()) ?? false }),
    async 'window-toggle-fullscreen'(_, { window }) {
      const fullScreen = window ? !(await window.isFullScreen()) : false;
      await window?.setFullScreen(fullScreen);
      return { fullScreen };
    },
    'window-minimize': (_, { window }) => window?.minimize(),
    'app-quit': () => platform.quit(),
    'relaunch-app': () => platform.relaunch(0),

    'update-state': () => updates.state(),
    'update-restart': () => updates.restart(),
    'update-idle-reply': (facts, { isMain }) => isMain && updates.hearIdleReply(facts),

    'pick-folder': () => platform.chooseFolder('Choose backup folder'),
    'export-excel': ({ rows, defaultFilename }) =>
      exportExcel(platform, rows as ExcelRow[], text(defaultFilename)),
    'get-last-crash': () => log.lastCrash(),
    'set-device-id': (_, { isMain }, id) => isMain && deviceId?.write(id),
  }) satisfies Record<string, Answer>;

/** What a page may ask of the shell. */
export type RequestName = keyof ReturnType<typeof answersOf>;

export function answerRequests(services: Services): Site['answer'] {
  const answers: Record<string, Answer> = answersOf(services);
  return async (name, payload, caller) => {
    if (!Object.hasOwn(answers, name)) throw new Error(`unknown request: ${name}`);
    return answers[name]!(Object(payload), caller, payload);
  };
}

const text = (value: unknown) => (typeof value === 'string' ? value : '');

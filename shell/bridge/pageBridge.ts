import type { DesktopBridge, OnlineTillShell, UpdateIdleReply } from '../../shared/desktopBridge';
import type { RequestName } from '../requests';
import type { EventName, PageStart } from './messages';

/** The platform's messaging, as the page's side of the bridge needs it. */
type PageLink = {
  /** One-way messages travel the same way, and nobody waits for their answer. */
  request<Answer>(name: RequestName, payload?: unknown): Promise<Answer>;
  /** Called once. `hear` gets all events. */
  listen(hear: (name: EventName, payload: unknown) => void): void;
  /** Puts something on the page's global object. */
  publish(name: string, value: object): void;
};

/** Runs inside the page, before the page's own code, and uses nothing but `link`. */
export function publishBridge(link: PageLink, { onlineTill }: PageStart): void {
  link.publish('desktopBridge', desktopBridge(link));
  if (onlineTill) link.publish('tavlinShell', onlineTillShell(link, onlineTill));
}

function desktopBridge(link: PageLink): DesktopBridge {
  const { request } = link;
  const listeners = new Set<{ name: EventName; hear: (payload: never) => void }>();
  link.listen((name, payload) => {
    for (const listener of [...listeners]) if (listener.name === name) listener.hear(payload as never);
  });

  function subscribe(name: EventName, hear: (payload: never) => void) {
    const listener = { name, hear };
    listeners.add(listener);
    return () => void listeners.delete(listener);
  }

  /** No answer is better than a wrong one: without one no update installs by itself. */
  async function answerIdleQuery(ask: () => unknown) {
    const facts = (await ask()) as Partial<UpdateIdleReply> | null;
    if (typeof facts !== 'object' || !facts) return;
    send(link, 'update-idle-reply', {
      cartEmpty: facts.cartEmpty === true,
      shiftOpen: facts.shiftOpen !== false,
    });
  }

  return {
    exportExcel: (rows, defaultFilename) => request('export-excel', { rows, defaultFilename }),
    pickFolder: () => request('pick-folder'),
    relaunchApp: () => request('relaunch-app'),
    windowState: () => request('window-state'),
    toggleFullScreen: () => request('window-toggle-fullscreen'),
    minimizeWindow: () => request('window-minimize'),
    quitApp: () => request('app-quit'),
    listPrinters: asked => request('list-printers', { refresh: Boolean(asked?.refresh) }),
    printTicket: (deviceName, html, options) =>
      request('print-ticket', { deviceName, html, ...options, beep: Boolean(options?.beep) }),
    printReceipt: (deviceName, options) =>
      request('print-receipt', { deviceName, widthMm: options?.widthMm }),
    openCashDrawer: deviceName => request('open-cash-drawer', { deviceName }),
    sendCustomerDisplay: snapshot => send(link, 'customer-display-update', snapshot),
    toggleCustomerDisplay: () => request('customer-display-toggle'),
    customerDisplayState: () => request('customer-display-state'),
    onCustomerDisplayData: hear => subscribe('customer-display-data', hear),
    getUpdateState: () => request('update-state'),
    restartToUpdate: () => request('update-restart'),
    onUpdateReady: hear => subscribe('update-ready', hear),
    onUpdateIdleQuery: ask => subscribe('update-idle-query', () => void answerIdleQuery(ask).catch(() => {})),
    getLastCrash: () => request('get-last-crash'),
    isDesktop: true,
  };
}

/** Both calls are synchronous, as the Android host's are. */
function onlineTillShell(
  link: PageLink,
  { version, deviceId }: Required<PageStart>['onlineTill'],
): OnlineTillShell {
  let held = deviceId;
  return {
    kind: 'online-till',
    platform: 'windows',
    version,
    getDeviceId: () => held,
    setDeviceId(id) {
      held = String(id ?? '').trim();
      send(link, 'set-device-id', held);
    },
  };
}

const send = (link: PageLink, name: RequestName, payload: unknown) =>
  void link.request(name, payload).catch(() => {});

import type { DoneReply } from '../../../shared/replies';
import type { LocationSwitchRequest, StoreSwitchRequest, WebSession } from '../../../shared/web/session';
import { api, setWriteHeaders, watchReplies } from '../api';
import { readDevice, writeDevice } from '../device/device';
import { createStore } from '../store';

/*
 * All tabs of a browser share one sign-in to the cloud, and with it the location that it works in. So a page says
 * with each change what it shows, and the cloud refuses the change once another tab has gone elsewhere.
 */

/** A branch without an id: all locations. */
type Shown = Partial<Pick<WebSession, 'business_id' | 'branch_id'>>;
let shown: Shown | undefined;

const inOneWord = ({ business_id = '', branch_id }: Shown) =>
  [business_id, branch_id ?? ''].map(encodeURIComponent).join('/');

/** In one word; empty where the shop has no other. */
export const locationShown = (): string => (shown ? inOneWord(shown) : '');

/** Said once, for as long as the page is there: whoever goes elsewhere in it gets a new page. */
export function showLocation(session: Shown): void {
  if (shown) return;
  shown = session;
  setWriteHeaders({ 'X-Shown-Location': inOneWord(session) });
}

/** Another tab has gone to another location, and this page still shows its own. */
export const movedElsewhere = createStore(false);

/** The other tabs hear of a device's value when it changes. */
const SIGNAL = 'tavlin_location_at';
/** Before this page has asked where it is. */
const atStart = readDevice(SIGNAL);

export function watchLocation(): () => void {
  if (readDevice(SIGNAL) !== atStart) compare();
  const hear = ({ key }: StorageEvent) => key === SIGNAL && compare();
  addEventListener('storage', hear);
  const stop = watchReplies((path, reply) => {
    if (!reply.ok) reply.code === 'location_changed' && movedElsewhere.set(true);
    else if (/^\/api\/web\/(login|switch-\w+)$/.test(path)) tellOtherTabs();
  });
  return () => {
    removeEventListener('storage', hear);
    stop();
  };
}

export const tellOtherTabs = (): void => writeDevice(SIGNAL, String(Date.now()));

async function compare(): Promise<void> {
  const reply = await api.get<WebSession>('/api/web/session', { fresh: true });
  if (reply.ok && shown) movedElsewhere.set(inOneWord(reply.data) !== inOneWord(shown));
}

/** Takes the sign-in back to what this page shows, so that nothing typed in it is lost. */
export async function workHere(): Promise<void> {
  const { business_id = '', branch_id: location_id = '' } = shown ?? {};
  const now = await api.get<WebSession>('/api/web/session', { fresh: true });
  if (now.ok && now.data.business_id !== business_id)
    await api.post<DoneReply, StoreSwitchRequest>('/api/web/switch-store', { business_id });
  const { ok } = await api.post<DoneReply, LocationSwitchRequest>('/api/web/switch-location', {
    location_id,
  });
  if (ok) movedElsewhere.set(false);
}

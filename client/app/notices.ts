import { knownText } from '../i18n/texts';
import { createStore } from './store';

export type NoticeKind = 'success' | 'error' | 'warning' | 'info';
export type Notice = { id: number; type: NoticeKind; message: string; title?: string; unseen?: Unseen[] };

/** What the kitchen has not seen of an order. Somebody must print it again, or go and tell. */
export type Unseen = { /** As people call the order. */ order: string; printAgain?: () => Promise<unknown> };

const MOST_SHOWN = 5;
let lastId = 0;

export const notices = createStore<Notice[]>([]);

/**
 * Fixed texts come translated; a refusal of the server may come as it is. With `unseen` the notice stays until
 * somebody acts on it: one for each text, however many orders it is about.
 */
export function notify(message: string, type: NoticeKind = 'info', title?: string, unseen?: Unseen): void {
  const text = knownText(message);
  const shown = notices.get();
  const same = shown.find(other => other.type === type && other.message === text && other.title === title);
  if (same && !unseen) return;
  const id = ++lastId;
  const notice = {
    id,
    type,
    message: text,
    title,
    ...(unseen && { unseen: [...(same?.unseen ?? []), unseen] }),
  };
  const others = shown.filter(other => other !== same);
  const passing = others.filter(other => !other.unseen);
  const surplus = passing.slice(0, Math.max(0, others.length + 1 - MOST_SHOWN));
  notices.set([...others.filter(other => !surplus.includes(other)), notice]);
  if (!unseen) setTimeout(dismiss, type === 'error' || type === 'warning' ? 7000 : 4000, id);
}

export function dismiss(id: number): void {
  notices.set(notices.get().filter(notice => notice.id !== id));
}

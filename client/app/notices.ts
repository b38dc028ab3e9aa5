import { knownText } from '../i18n/texts';
import { createStore } from './store';

export type NoticeKind = 'success' | 'error' | 'warning' | 'info';
export type Notice = { id: number; type: NoticeKind; message: string; title?: string };

const MOST_SHOWN = 5;
let lastId = 0;

export const notices = createStore<Notice[]>([]);

/** Fixed texts come translated; a refusal of the server may come as it is. */
export function notify(message: string, type: NoticeKind = 'info', title?: string): void {
  const text = knownText(message);
  const shown = notices.get();
  if (shown.some(other => other.type === type && other.message === text && other.title === title)) return;
  const id = ++lastId;
  notices.set([...shown, { id, type, message: text, title }].slice(-MOST_SHOWN));
  setTimeout(dismiss, type === 'error' || type === 'warning' ? 7000 : 4000, id);
}

export function dismiss(id: number): void {
  notices.set(notices.get().filter(notice => notice.id !== id));
}

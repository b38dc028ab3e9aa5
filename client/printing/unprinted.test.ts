import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { notices } from '../app/notices';
import { remindOfUnprinted } from './notices';
import { keepUnprinted } from './unprinted';

const HOUR = 60 * 60_000;

beforeEach(() => {
  const device = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => device.get(key) ?? null,
    setItem: (key: string, value: string) => device.set(key, value),
    removeItem: (key: string) => device.delete(key),
  });
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  notices.set([]);
});

/** What a page that opens now says the kitchen has not seen. */
function seenAfterReload() {
  notices.set([]);
  remindOfUnprinted();
  return notices.get().flatMap(({ unseen = [] }) => unseen);
}

test('a ticket that did not print is told of again by every page until somebody gives it up, or the day is over', () => {
  const failure = { category: 'Grill', printer: 'Kitchen', reason: 'off' };
  for (const orderSeq of [41, 42]) {
    keepUnprinted({ ticket: { orderId: '', orderSeq, items: [], receiptWillPrint: false } }, failure);
  }
  expect(seenAfterReload()).toMatchObject([{ order: '0041' }, { order: '0042' }]);
  seenAfterReload()[0]!.giveUp!();
  expect(seenAfterReload()).toMatchObject([{ order: '0042' }]);
  vi.advanceTimersByTime(5 * HOUR);
  expect(seenAfterReload()).toHaveLength(1);
  vi.advanceTimersByTime(2 * HOUR);
  expect(seenAfterReload()).toEqual([]);
});

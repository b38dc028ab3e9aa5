import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Bill } from '../../../shared/orders/bill';
import { watchGivenUp } from './givenUp';

beforeEach(() => {
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
    removeItem: (key: string) => stored.delete(key),
  });
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

test.each([
  { pressedAfter: 1000, stops: true },
  { pressedAfter: 4000, stops: false },
])(
  'a press $pressedAfter ms after the news that a given-up sale is booked counts as one that has not read it: $stops',
  async ({ pressedAfter, stops }) => {
    let isThere = false;
    const told: string[] = [];
    const watch = watchGivenUp({
      key: 'given-up',
      fetchBill: async id => {
        const data = { id, items: [{ name: 'Rice', price: 2, quantity: 1 }] } as unknown as Bill;
        return isThere
          ? { ok: true, status: 200, data }
          : { ok: false, status: 404, data: {}, error: '', code: '' };
      },
      tell: ({ id }) => told.push(id),
    });
    watch.giveUp('meal', null, {});
    isThere = true;
    await vi.advanceTimersByTimeAsync(5000 + pressedAfter);
    expect(told).toEqual(['meal']);
    expect(await watch.lookAgain()).toBe(stops);
    expect(await watch.lookAgain()).toBe(false);
  },
);

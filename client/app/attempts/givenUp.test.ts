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
  { pressedAfter: 1000, answerTakes: 0, stops: true },
  { pressedAfter: 1000, answerTakes: 4000, stops: true },
  { pressedAfter: 4000, answerTakes: 0, stops: false },
])(
  'a press $pressedAfter ms after the news that a given-up sale is booked, while the server takes $answerTakes ms: it counts as one that has not read them: $stops',
  async ({ pressedAfter, answerTakes, stops }) => {
    let isThere = false;
    let delay = 0;
    const told: string[] = [];
    const watch = watchGivenUp({
      key: 'given-up',
      async fetchBill(id) {
        await new Promise(resolve => setTimeout(resolve, delay));
        const data = { id, items: [{ name: 'Rice', price: 2, quantity: 1 }] } as unknown as Bill;
        return isThere && id === 'meal'
          ? { ok: true, status: 200, data }
          : { ok: false, status: 404, data: {}, error: '', code: '' };
      },
      tell: ({ id }) => told.push(id),
    });
    // The same cart may have been sent as a sale, too.
    for (const id of ['sale', 'meal']) watch.giveUp(id, null, {});
    await vi.advanceTimersByTimeAsync(1);
    isThere = true;
    await vi.advanceTimersByTimeAsync(5000 + pressedAfter);
    expect(told).toEqual(['meal']);
    delay = answerTakes;
    for (const expected of [stops, false]) {
      const answer = watch.lookAgain();
      // Who has not read the news is stopped at once, while they are still on the screen.
      await vi.advanceTimersByTimeAsync(expected ? 0 : answerTakes);
      expect(await Promise.race([answer, 'still looking'])).toBe(expected);
    }
  },
);

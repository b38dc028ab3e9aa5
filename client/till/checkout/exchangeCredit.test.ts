import { beforeEach, expect, test, vi } from 'vitest';

const KEY = 'tavlin_exchange_credit';
let stored: Map<string, string>;

beforeEach(() => {
  stored = new Map();
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
    removeItem: (key: string) => stored.delete(key),
  });
  return () => vi.unstubAllGlobals();
});

/** The page is loaded anew with this in the window's memory; answers whether the credit is still there. */
async function keepsWhenLoaded(text: string): Promise<boolean> {
  stored.set(KEY, text);
  vi.resetModules();
  await import('./exchangeCredit');
  return stored.has(KEY);
}

const creditOf = (minutes: number, more = {}) =>
  JSON.stringify({ amount: 5, orderRef: '0042', createdAt: Date.now() - minutes * 60_000, ...more });

test.each([
  ['59 minutes old', creditOf(59), true],
  ['61 minutes old', creditOf(61), false],
  ['without an amount', creditOf(1, { amount: 0 }), false],
  ['unreadable', '{', false],
])('a credit that is %s', async (_, text, kept) => {
  expect(await keepsWhenLoaded(text)).toBe(kept);
});

import { afterEach, expect, test, vi } from 'vitest';
import { detectThinEngine, isThinEngine } from './thinEngine';

afterEach(() => void vi.unstubAllGlobals());

test('a thin till stays one when its screens are drawn anew while its backend doesn’t answer', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ thin: true }));
  expect(await detectThinEngine()).toBe(true);
  vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')));
  expect(await detectThinEngine()).toBe(true);
  expect(isThinEngine()).toBe(true);
});

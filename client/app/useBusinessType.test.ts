import { afterEach, expect, test, vi } from 'vitest';
import {
  FEATURE_DEFAULTS,
  setBusinessTypeAndFeatures,
  setPosBehavior,
  shopSettings,
} from './useBusinessType';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('only a proper answer tells what kind of shop this is', async () => {
  vi.useFakeTimers();
  const record = { business_type: 'supermarket', features_resolved: { promotions: true }, pos_cart_lock: 1 };
  const answers = [
    () => Promise.reject(new TypeError('Failed to fetch')),
    async () => Response.json({ error: 'disk I/O error' }, { status: 500 }),
    async () => Response.json(record),
  ];
  vi.stubGlobal('fetch', () => answers.shift()!());

  shopSettings.subscribe(() => undefined);
  await vi.advanceTimersByTimeAsync(100);
  expect(shopSettings.get()).toEqual({ failed: true });
  await vi.advanceTimersByTimeAsync(3000);
  expect(shopSettings.get()).toEqual({ failed: true });
  await vi.advanceTimersByTimeAsync(3000);
  expect(shopSettings.get()).toMatchObject({
    failed: false,
    value: {
      businessType: 'supermarket',
      features: { ...FEATURE_DEFAULTS, promotions: true },
      quickCheckout: false,
      behavior: { cartLock: true, printHold: false },
    },
  });

  setPosBehavior({ drawerPin: true });
  setBusinessTypeAndFeatures('Cafe');
  expect(shopSettings.get().value).toMatchObject({
    businessType: 'cafe',
    features: { promotions: true },
    behavior: { cartLock: true, drawerPin: true },
  });
});

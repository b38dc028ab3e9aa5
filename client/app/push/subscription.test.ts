import { afterEach, expect, test, vi } from 'vitest';
import { disablePush, enablePush, pushState } from './subscription';

afterEach(() => vi.unstubAllGlobals());

/** A browser with its push service, and a server; a `status` of 0 is a request that never gets there. */
function openBrowser({ key = '-_8', permission = 'granted', status = 200 }) {
  let held: object | null = null;
  const subscription = {
    endpoint: 'https://push.example/1',
    toJSON: () => ({ keys: { auth: 'a' } }),
    unsubscribe: async () => (held = null),
  };
  const subscribe = vi.fn(async () => (held = subscription));
  const register = async () => ({
    active: {},
    pushManager: { subscribe, getSubscription: async () => held },
  });
  const requestPermission = vi.fn(async () => permission);
  const posted: unknown[] = [];
  vi.stubGlobal('navigator', { userAgent: 'Phone', serviceWorker: { register, getRegistration: register } });
  vi.stubGlobal('PushManager', {});
  vi.stubGlobal('Notification', { permission: 'default', requestPermission });
  vi.stubGlobal('document', { documentElement: { lang: 'en' } });
  vi.stubGlobal('fetch', async (path: string, { body }: { body?: string }) => {
    if (!body) return Response.json({ enabled: key !== '', key });
    if (status === 0) throw new TypeError('Failed to fetch');
    posted.push([path, JSON.parse(body)]);
    return Response.json({}, { status });
  });
  return { subscribe, requestPermission, posted };
}

test('alerts are turned on and off in the browser and on the server', async () => {
  const { subscribe, posted } = openBrowser({});
  const states = [
    await pushState(),
    await enablePush(),
    await pushState(),
    await disablePush(),
    await pushState(),
  ];
  expect(states).toEqual(['off', 'on', 'on', 'off', 'off']);
  expect(subscribe).toHaveBeenCalledWith({
    userVisibleOnly: true,
    applicationServerKey: Uint8Array.of(251, 255),
  });
  const endpoint = 'https://push.example/1';
  expect(posted).toEqual([
    // By turning on, and by looking.
    ...Array(2).fill(['/api/web/push/subscribe', { endpoint, keys: { auth: 'a' }, user_agent: 'Phone' }]),
    ['/api/web/push/unsubscribe', { endpoint }],
  ]);
});

test.each([
  { when: { key: '' }, gives: 'unconfigured' },
  { when: { permission: 'denied' }, gives: 'denied' },
  { when: { permission: 'default' }, gives: 'off' },
  { when: { status: 500 }, gives: 'off' },
  { when: { status: 0 }, gives: 'thrown' },
])('with $when turning on gives $gives, and alerts never read as on', async ({ when, gives }) => {
  const { requestPermission } = openBrowser(when);
  expect(await enablePush().catch(() => 'thrown')).toBe(gives);
  expect(await pushState()).not.toBe('on');
  expect(requestPermission).toHaveBeenCalledTimes(gives === 'unconfigured' ? 0 : 1);
});

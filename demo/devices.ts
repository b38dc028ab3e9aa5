import { MINUTE_MS, nowIso, nowMs } from '../server/clock';
import type { Business } from '../standins/cloud/businesses';
import { type Ask, visitorOf } from './visitor';

/** A till at each branch, one of them with sales still to send; a waiter's tablet; and a chat for the alerts. */
export async function linkDevices(origin: string, ask: Ask, { logins, branches }: Business): Promise<void> {
  async function linkTill(device_type: string, device_name: string, branch_id?: string) {
    const device = { device_id: `demo-${device_type}`, device_type, device_name, branch_id };
    const { token } = await ask('web/device-bootstrap', { ...logins.owner, ...device });
    return { authorization: `Bearer ${token}` };
  }

  const online = await linkTill('online_till', 'كاشير الصالة', branches[0]);
  await visitorOf(origin)('web/device-session', {}, { headers: online });
  const headers = {
    ...(await linkTill('thin', 'كاشير عبدون', branches[1])),
    'X-Tavlin-Pull-At': nowIso(),
    'X-Tavlin-Backlog-Waiting': '2',
    'X-Tavlin-Backlog-Oldest': new Date(nowMs() - 4 * MINUTE_MS).toISOString(),
  };
  await visitorOf(origin)('sync/catalog', undefined, { headers });

  const { url } = await ask('web/waiter-devices/pair-link', { branch_id: branches[0] });
  const token = new URL(url).searchParams.get('pair');
  await visitorOf(origin)('web/waiter-device/pair', { token, name: 'تابلت الصالة' });

  const { deep_link } = await ask('web/alerts/channels/telegram', {});
  await fetch(deep_link, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ title: 'إدارة المقهى' }),
  });
}

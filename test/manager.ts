import type { Client } from './client';

/** The same till with the manager's PIN typed in; call it once per shop, which has no PIN yet. */
export async function withManagerPin(shop: Client): Promise<Client> {
  await shop.put('/api/license/change-pin', { new_pin: '4826' });
  return shop.with({ 'x-admin-pin': '4826' });
}

/** Pairs a tablet on the shop's network with the till. Returns the cookie that it carries from then on. */
export async function pairTablet(manager: Client, network: Client): Promise<string> {
  const { code } = (await manager.post('/api/tablet/pairing-code')).body;
  const paired = await network.post('/api/tablet/pair', { code });
  return paired.headers['set-cookie']![0]!.split(';')[0]!;
}

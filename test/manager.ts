import type { Client } from './client';

/** The same till with the manager's PIN typed in; call it once per shop, which has no PIN yet. */
export async function withManagerPin(shop: Client): Promise<Client> {
  await shop.put('/api/license/change-pin', { new_pin: '4826' });
  return shop.with({ 'x-admin-pin': '4826' });
}

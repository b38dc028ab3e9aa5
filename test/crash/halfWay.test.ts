import { expect, test, vi } from 'vitest';
import type { SqlParams } from '../../server/db/contract';
import { bodyOf } from '../cloudShop';
import { dish, openRestaurant } from '../dining';
import { makeSupplier, saleOf } from '../makers';
import type { TestShop } from '../shop';

type Restaurant = Awaited<ReturnType<typeof openRestaurant>>;

/** Each prepares its request: the path and the body. */
const WRITES: Record<string, (restaurant: Restaurant) => Promise<[string, object]>> = {
  'a round': async ({ seat }) => [
    `/api/orders/${await seat('T1', [dish('tea')])}/items`,
    saleOf({ items: [dish('kebab'), dish('salad')], client_round_id: 'second-round' }),
  ],
  'a settled bill': async ({ seat }) => [
    `/api/orders/${await seat('T1', [dish('tea')])}/settle`,
    { payment_method: 'Cash' },
  ],
  'a delivery': async ({ shop, manager }) => {
    const lines = ['kebab', 'tea'].map(inventory_id => ({ inventory_id, quantity: 10, unit_cost: 2 }));
    const order = { supplier_id: await makeSupplier(shop), lines };
    const { id } = await bodyOf(manager.post('/api/purchase-orders', order));
    return [`/api/purchase-orders/${id}/receive`, { client_tx_id: 'first-delivery' }];
  },
  'a stocktake': async ({ manager }) => {
    const {
      session: { id },
      lines,
    } = await bodyOf(manager.post('/api/stocktake', {}));
    const counts = Object.fromEntries(lines.map(({ id }: { id: string }) => [id, 90]));
    await bodyOf(manager.put(`/api/stocktake/${id}/counts`, { counts }));
    return [`/api/stocktake/${id}/apply`, {}];
  },
  'an import': async () => [
    '/api/import/products',
    { rows: ['Rice', 'Oil'].map(name => ({ name, price: 1, category: 'Dry', quantity: 5 })) },
  ],
};

async function everythingIn({ db, rows }: TestShop) {
  const tables = await db.all<{ name: string }>("SELECT name FROM sqlite_master WHERE type = 'table'");
  return Promise.all(tables.map(({ name }) => rows(name)));
}

test.each(Object.keys(WRITES))(
  '%s that fails at any of its writes leaves nothing, and is booked once later',
  async name => {
    const restaurant = await openRestaurant();
    const { shop, manager } = restaurant;
    const [path, body] = await WRITES[name]!(restaurant);
    const send = () => manager.post(path, body, { 'idempotency-key': 'one-action' });
    const before = await everythingIn(shop);

    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { run } = shop.db;
    let room = 0;
    const disk = vi.spyOn(shop.db, 'run').mockImplementation(async (sql, ...params) => {
      if (room-- > 0) return run(sql, ...(params as SqlParams));
      throw Object.assign(new Error('database or disk is full'), { code: 'SQLITE_FULL' });
    });
    let failures = 0;
    for (let reply = await send(); reply.status >= 300; reply = await send()) {
      expect(reply.body.code).toBe('disk_full');
      expect(await everythingIn(shop)).toEqual(before);
      room = ++failures;
    }
    disk.mockRestore();
    log.mockRestore();
    expect(failures).toBeGreaterThan(1);

    const booked = await everythingIn(shop);
    await Promise.all([send(), send()]);
    expect(await everythingIn(shop)).toEqual(booked);
  },
);

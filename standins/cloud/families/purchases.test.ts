import { expect, test } from 'vitest';
import { openTestCloud } from '../../../test/cloud';
import { bodyOf } from '../../../test/cloudShop';

const cloud = await openTestCloud();

test('goods bought for the warehouse arrive there, and no drawer pays for them', async () => {
  const shop = await cloud.openShop({ branches: ['A', 'B'], warehouses: ['W'] });
  const [warehouse, everywhere] = [shop.warehouses[0]!, shop.dbAt('')];
  const { id } = await bodyOf(shop.post('/api/inventory', { name: 'Rice', unit: 'kg' }));
  const lines = [{ inventory_id: id, name: 'Rice', unit: 'kg', quantity: 10, unit_cost: 2 }];
  const fromDrawer = { paid: true, method: 'Cash', paid_from: 'drawer' };
  const buy = (more: object) => shop.post('/api/purchase-orders', { lines, ...more });

  const draft = await bodyOf(buy({ location_id: warehouse }));
  const receive = (payment: object) => shop.post(`/api/purchase-orders/${draft.id}/receive`, payment);
  expect((await receive(fromDrawer)).body.code).toBe('drawer_elsewhere');
  expect((await buy({ location_id: shop.branches[1], receive: true, ...fromDrawer })).status).toBe(409);
  await bodyOf(receive({ ...fromDrawer, paid_from: 'external' }));
  expect(await everywhere.all('SELECT branch_id, quantity FROM inventory WHERE quantity > 0')).toEqual([
    { branch_id: warehouse, quantity: 10 },
  ]);

  await bodyOf(buy({ receive: true, ...fromDrawer }));
  expect(await everywhere.all('SELECT branch_id, amount FROM cash_movements')).toEqual([
    { branch_id: shop.branches[0], amount: 20 },
  ]);
});

test('whoever works at a branch receives the rest of what was ordered for the warehouse', async () => {
  const shop = await cloud.openShop({ branches: ['A'], warehouses: ['W'] });
  const { id } = await bodyOf(shop.post('/api/inventory', { name: 'Rice', unit: 'kg' }));
  const lines = [{ inventory_id: id, name: 'Rice', unit: 'kg', quantity: 10, unit_cost: 2 }];
  const order = await bodyOf(shop.post('/api/purchase-orders', { lines, location_id: shop.warehouses[0] }));
  const path = `/api/purchase-orders/${order.id}`;
  for (const quantity of [4, 6]) {
    // The page sends what the rest of the goods comes to, by what it reads here.
    const { total, booked } = await bodyOf(shop.get(path));
    const value = quantity === 4 ? 8 : total - booked.total;
    await bodyOf(
      shop.post(`${path}/receive`, { lines: [{ id: order.lines[0].id, quantity }], total: value }),
    );
  }
  const { status, booked } = await bodyOf(shop.get(path));
  expect([status, booked]).toEqual(['received', { total: 20, tax_total: 0 }]);
});

test('an invoice’s number is found at whichever location its goods arrived', async () => {
  const shop = await cloud.openShop({ branches: ['A'], warehouses: ['W'] });
  for (const invoice_no of ['INV-7', 'INV-70']) {
    const lines = [{ name: 'Rice', quantity: 10, unit_cost: 2 }];
    const location_id = shop.warehouses[0];
    await bodyOf(shop.post('/api/purchase-orders', { lines, location_id, invoice_no, receive: true }));
  }
  const found = await bodyOf(shop.get('/api/purchase-orders?invoice_no=inv-7'));
  expect(found).toMatchObject([{ invoice_no: 'INV-7', status: 'received' }]);
});

import { type Driver, inTransaction } from '../server/db/contract';
import { takeCall } from '../server/guests/calls';
import { takeGuestOrder } from '../server/guests/intake';
import { getConfig } from '../server/menu/config';
import { saveMenuConfig } from '../server/menu/publish';

/** The café's menu is live, and two guests and a call for the waiter are waiting for the counter. */
export async function openGuestMenu(db: Driver): Promise<void> {
  if ((await getConfig(db)).slug) return;
  await saveMenuConfig(db, {
    enabled: 1,
    slug: 'demo-cafe',
    tagline: 'قهوة وحلويات من قلب عمّان',
    opening_hours: JSON.stringify([0, 1, 2, 3, 4, 6].map(day => ({ day, open: '08:00', close: '23:30' }))),
    self_order_enabled: 1,
    waiter_call_enabled: 1,
    home_order_enabled: 1,
  });
  const table = await db.get<{ id: string }>(
    'SELECT id FROM dining_tables WHERE active = 1 ORDER BY name DESC',
  );
  const dishes = await db.all<{ id: string }>(
    'SELECT id FROM products WHERE out_of_stock = 0 ORDER BY name LIMIT 3',
  );
  const items = dishes.map(({ id }, at) => ({ id, quantity: at + 1 }));
  await inTransaction(db, async tx => {
    await takeGuestOrder(tx, {
      id: 'demo-table',
      code: 'L-011',
      table_id: table?.id,
      items,
      note: 'السكر خفيف',
    });
    await takeGuestOrder(tx, {
      id: 'demo-home',
      code: 'M-012',
      fulfillment: 'delivery',
      customer_name: 'ليلى',
      customer_phone: '0790000000',
      delivery_address: 'جبل اللويبدة، قرب دوار باريس',
      items: items.slice(1),
    });
    await takeCall(tx, { id: 'demo-call', table_id: table?.id });
  });
}

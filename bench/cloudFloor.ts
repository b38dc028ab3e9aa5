import { randomUUID } from 'node:crypto';
import type { Pool } from 'pg';
import type { CloudShop } from '../test/cloudShop';

/**
 * What no server can go below on PostgreSQL: the rows of the shop's one sale written once more under a new id, in
 * one transaction of prepared statements, under the same row policies.
 */
export async function bareSaleOf(pool: Pool, shop: CloudShop): Promise<() => Promise<void>> {
  const [order] = await shop.rows('orders');
  const payments = await shop.rows('order_payments');
  const [{ seq: _, ...envelope }] = await shop.rows('ledger_events', "kind = 'sale'");
  const stock = (await shop.rows('inventory')).map(({ id }) => id);
  const begin = `BEGIN; SET LOCAL app.business_id = '${shop.id}'; SET LOCAL app.branch_id = '${shop.branches[0]}'`;

  return async () => {
    const id = randomUUID();
    const client = await pool.connect();
    const insert = (table: string, row: object) => {
      const columns = Object.keys(row);
      const text = `INSERT INTO ${table} (${columns}) VALUES (${columns.map((_, at) => `$${at + 1}`)})`;
      return client.query({ name: table, text, values: Object.values(row) });
    };
    await client.query(begin);
    await insert('orders', { ...order, id });
    for (const [at, payment] of payments.entries())
      await insert('order_payments', { ...payment, id: `${id}${at}`, order_id: id });
    await client.query({
      name: 'stock',
      text: 'UPDATE inventory SET quantity = quantity - 0.01, lastUpdated = $1 WHERE id = ANY($2)',
      values: [order.date, stock],
    });
    await insert('ledger_events', { ...envelope, event_id: id, order_id: id });
    await client.query('COMMIT');
    client.release();
  };
}

import pg from 'pg';
import { expect, test } from 'vitest';
import { databaseUrl } from '../../../standins/cloud/database/server';
import { openTestCloud } from '../../../test/cloud';
import { makeOrder, setSettings } from '../../../test/makers';
import { inTransaction } from '../contract';
import { taxRatesOfOldOrders } from './taxRates';

const cloud = await openTestCloud();

test('on the hosted server, orders without a tax rate get that of their location', async () => {
  const shop = await cloud.openShop({ branches: ['as the business', 'at 4 %', 'without tax'] });
  const owner = new pg.Client(databaseUrl(cloud.folder, 'postgres', 'cloud'));
  await owner.connect();
  // As in a database that is older than the column's rule.
  await owner.query('ALTER TABLE orders ALTER tax_rate DROP NOT NULL');
  await owner.end();
  await setSettings(shop, { tax_enabled: 1, tax_rate: 16 });
  const [, low, free] = shop.branches;
  await shop.db.run('UPDATE branches SET tax_rate_override = 4 WHERE id = ?', low!);
  await shop.db.run("UPDATE branches SET tax_mode = 'off' WHERE id = ?", free!);
  for (const branch of shop.branches)
    for (const tax_rate of [null, 8]) await makeOrder({ ...shop, db: shop.dbAt(branch) }, { tax_rate });

  await cloud.db.withTenant(shop.id, async () => {
    await inTransaction(cloud.db, taxRatesOfOldOrders);
    const orders = await cloud.db.all<{ rate: number }>(
      'SELECT tax_rate AS rate FROM orders ORDER BY branch_id, tax_rate = 8',
    );
    expect(orders.map(({ rate }) => rate)).toEqual([16, 8, 4, 8, 0, 8]);
  });
});

import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { editFile, launch, scratchFile } from '../../../test/file';
import type { Driver } from '../contract';
import { tables } from '../schema';

const reported = vi.spyOn(console, 'error');
beforeEach(() => void reported.mockReset().mockImplementation(() => {}));
afterEach(() => void reported.mockReset());

async function allRows(db: Driver) {
  const rows = await Promise.all(tables.map(({ name }) => db.all(`SELECT * FROM ${name}`)));
  return Object.fromEntries(tables.map(({ name }, i) => [name, rows[i]]));
}

async function columnsOf(db: Driver) {
  const columns = await db.all<{ name: string }>(
    `SELECT t.name || '.' || c.name AS name
       FROM sqlite_master AS t, pragma_table_info(t.name) AS c
      WHERE t.type = 'table'`,
  );
  return columns.map(({ name }) => name).sort();
}

test('a new file holds what a shop needs to sell, and a second launch changes nothing', async () => {
  const file = join(scratchFile(), 'in', 'new', 'folders.db');
  const first = await launch(file, allRows);

  expect(first.categories!.map(row => (row as { name: string }).name)).toEqual([
    'Uncategorized',
    'Hot Drinks',
    'Cold Drinks',
    'Desserts',
  ]);
  expect(first).toMatchObject({
    business_settings: [{ id: 1, business_name: 'My Business', business_address: '', business_phone: '' }],
    sync_config: [{ id: 1, enabled: 0 }],
    backup_config: [{ id: 1, auto_enabled: 1, keep_count: 10 }],
    menu_config: [{ id: 1, enabled: 0 }],
    license_meta: [{ id: 1, admin_pin_hash: '' }],
    device_identity: [{ id: 1, device_id: expect.stringMatching(/^[0-9a-f-]{36}$/) }],
    jofotara_counter: [{ id: 1, last_number: 0 }],
    settlement_accounts: [{ id: 'sa_cash_drawer', type: 'cash_drawer', is_default: 1 }],
    sales_channels: [
      {
        id: 'sc_restaurant',
        settlement_account_id: 'sa_cash_drawer',
        auto_complete_order: 1,
        count_cash_immediately: 1,
        default_order_type: 'dine_in',
        is_active: 1,
        is_default: 1,
      },
    ],
  });

  // Until the first product is there, each launch tells the cloud the categories once more.
  const tea = "INSERT INTO products (id, name, price, category) VALUES ('1', 'Tea', 0.5, 'Hot Drinks')";
  const inUse = await launch(file, async db => {
    await db.exec(tea);
    return allRows(db);
  });
  expect(await launch(file, allRows)).toEqual(inUse);
  expect(reported).not.toHaveBeenCalled();
});

test('a file of the first version gains every column, and its rows the defaults', async () => {
  const file = scratchFile();
  editFile(
    file,
    `CREATE TABLE orders (id TEXT PRIMARY KEY, total REAL NOT NULL, date TEXT NOT NULL, items TEXT NOT NULL);
     CREATE TABLE products (id TEXT PRIMARY KEY, name TEXT NOT NULL, description TEXT, price REAL NOT NULL,
                            category TEXT NOT NULL, image TEXT);
     CREATE TABLE categories (id TEXT PRIMARY KEY, name TEXT NOT NULL UNIQUE);
     CREATE TABLE purchase_order_lines (id TEXT PRIMARY KEY, po_id TEXT NOT NULL);
     CREATE TABLE business_settings (id INTEGER PRIMARY KEY, business_name TEXT);
     INSERT INTO business_settings VALUES (1, 'Grill');
     INSERT INTO categories VALUES ('1', 'Grills');
     INSERT INTO products VALUES ('2', 'Kebab', NULL, 3.5, 'grills', NULL);
     INSERT INTO orders VALUES ('3', 3.5, '2021-05-01T10:00:00.000Z', '[]');
     INSERT INTO purchase_order_lines VALUES ('4', 'po_1');`,
  );
  const [columns, rows] = await launch(file, async db => [await columnsOf(db), await allRows(db)] as const);

  expect(columns).toEqual(await launch(scratchFile(), columnsOf));
  expect(rows).toMatchObject({
    categories: [{ name: 'Grills', color: '' }],
    products: [{ name: 'Kebab', category: 'Grills', barcode: null, out_of_stock: 0 }],
    channel_prices: [{ product_id: '2', sales_channel_id: 'sc_restaurant', price: 3.5 }],
    orders: [{ status: 'Completed', payment_status: 'paid', tax_rate: 0, sales_channel_id: 'sc_restaurant' }],
    order_payments: [{ id: '3__p0', order_id: '3', method: 'Cash', amount: 3.5 }],
    purchase_order_lines: [{ pack_factor: 1, received_qty: 0 }],
  });
  expect(reported).not.toHaveBeenCalled();
});

test('two open bills on one table are reported at each launch until one is settled', async () => {
  const file = scratchFile();
  await launch(file, db => db.exec('DROP INDEX idx_one_open_order_per_table'));
  editFile(
    file,
    `INSERT INTO orders (id, total, date, items, table_id, status, payment_status)
     VALUES ('1', 2, '2024-05-01T10:00:00.000Z', '[]', 't7', 'Pending', 'unpaid'),
            ('2', 3, '2024-05-01T11:00:00.000Z', '[]', 't7', 'Pending', 'unpaid');`,
  );
  const openBills = (db: Driver) => db.all("SELECT id FROM orders WHERE payment_status = 'unpaid'");

  expect(await launch(file, openBills)).toHaveLength(2);
  expect(reported.mock.calls.map(([line]) => line)).toEqual([
    expect.stringContaining('[migrate] idx_one_open_order_per_table not created'),
    expect.stringContaining('[migrate]   table t7: 2 open orders'),
  ]);

  reported.mockClear();
  editFile(file, "UPDATE orders SET payment_status = 'paid' WHERE id = '1'");
  await launch(file, async db => {
    await expect(db.run("UPDATE orders SET payment_status = 'unpaid' WHERE id = '1'")).rejects.toThrow(
      'UNIQUE',
    );
  });
  expect(reported).not.toHaveBeenCalled();
});

test('a step that fails is reported and the shop opens without it', async () => {
  const file = scratchFile();
  await launch(file, db => db.exec('DROP INDEX idx_products_barcode'));
  editFile(
    file,
    `INSERT INTO products (id, name, price, category, barcode)
     VALUES ('1', 'Water', 0.25, 'Cold Drinks', '625'), ('2', 'Juice', 0.5, 'Cold Drinks', '625');`,
  );
  expect(await launch(file, db => db.all('SELECT id FROM products'))).toHaveLength(2);
  expect(reported.mock.calls).toEqual([[expect.stringContaining('[migrate] idx_products_barcode: UNIQUE')]]);
});

test('a meal plan can be deleted while subscriptions name it', async () => {
  await launch(scratchFile(), async db => {
    await db.exec(`INSERT INTO subscription_plans (id, name, price) VALUES (1, 'Lunches', 30);
                   INSERT INTO active_subscriptions (subscriber_id, plan_id, start_date, end_date)
                   VALUES (1, 1, '2024-05-01', '2024-05-31');`);
    expect((await db.run('DELETE FROM subscription_plans')).changes).toBe(1);
  });
});

test('a file that is no database does not open', async () => {
  const file = scratchFile();
  writeFileSync(file, 'Dear shop, here are the holiday photos. '.repeat(100));
  await expect(launch(file, async () => {})).rejects.toThrow('not a database');
});

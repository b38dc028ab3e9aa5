import { expect, test, vi } from 'vitest';
import { editFile, launch, scratchFile } from '../../../test/file';

/** What a question finds once a shop with these rows, which an earlier version left, has been started. */
async function afterLaunch<Row>(sql: string, question: string): Promise<Row[]> {
  const file = scratchFile();
  await launch(file, db => db.exec(`DELETE FROM sync_markers; ${sql}`));
  const found = await launch(file, db => db.all<Row>(question));
  expect(await launch(file, db => db.all<Row>(question))).toEqual(found);
  return found;
}

const order = (id: string, fields: Record<string, string | number | null>) => {
  const row = { id, total: 4, date: '2023-01-02T03:04:05.678Z', items: '[]', ...fields };
  const values = Object.values(row).map(value => (typeof value === 'string' ? `'${value}'` : String(value)));
  return `INSERT INTO orders (${Object.keys(row).join()}) VALUES (${values.join()});`;
};

test('meals of a subscription that were kept in two rows are added up', async () => {
  const balances = await afterLaunch(
    `DROP INDEX idx_sub_balance_sub_label;
     INSERT INTO subscription_balance (id, active_subscription_id, meal_label, total_quantity, used_quantity)
     VALUES (1, 7, 'Lunch', 10, 2), (2, 7, 'Dinner', 4, 0), (3, 7, 'Lunch', 5, 1), (4, 8, 'Lunch', 9, 9);`,
    'SELECT id, total_quantity AS total, used_quantity AS used FROM subscription_balance ORDER BY id',
  );
  expect(balances).toEqual([
    { id: 1, total: 15, used: 3 },
    { id: 2, total: 4, used: 0 },
    { id: 4, total: 9, used: 9 },
  ]);
});

test('a paid order without a payment gets one; others get none', async () => {
  const payments = await afterLaunch(
    order('card', { payment_method: 'Card' }) +
      order('mixed', { payment_method: 'Mixed' }) +
      order('owed', { payment_method: 'Cash', payment_status: 'unpaid' }) +
      order('cancelled', { payment_method: 'Cash', status: 'Cancelled' }) +
      order('known', { payment_method: 'Cash' }) +
      "INSERT INTO order_payments (id, order_id, method, amount) VALUES ('known__p3', 'known', 'Cash', 4);",
    'SELECT id, order_id, method, amount FROM order_payments ORDER BY id',
  );
  expect(payments).toEqual([
    { id: 'card__p0', order_id: 'card', method: 'Card', amount: 4 },
    { id: 'known__p3', order_id: 'known', method: 'Cash', amount: 4 },
  ]);
});

test('an order that arrived whole says so on its lines', async () => {
  const lines = await afterLaunch<{ received: number }>(
    `INSERT INTO purchase_orders (id, status) VALUES ('old', 'received'), ('open', 'partial'), ('void', 'voided');
     INSERT INTO purchase_order_lines (id, po_id, quantity, received_qty)
     VALUES ('1', 'old', 10, 0), ('2', 'open', 10, 0), ('3', 'open', 10, 4), ('4', 'void', 10, 0);`,
    'SELECT id, received_qty AS received FROM purchase_order_lines ORDER BY id',
  );
  expect(lines.map(({ received }) => received)).toEqual([10, 0, 4, 0]);
});

test('invoice numbers go on from the highest that an invoice or a credit note bears', async () => {
  const counter = await afterLaunch(
    `DELETE FROM jofotara_counter;
     ${order('a', { jofotara_invoice_number: 'INV-00000041' })}
     ${order('b', { jofotara_invoice_number: 'INV-00000007' })}
     INSERT INTO order_returns (id, order_id, items, amount, jofotara_invoice_number)
     VALUES ('r', 'a', '[]', 1, 'INV-00000043');`,
    'SELECT last_number FROM jofotara_counter',
  );
  expect(counter).toEqual([{ last_number: 43 }]);
});

test.each([
  { enabled: 1, env: 'prod', status: 'disabled' },
  { enabled: 0, env: 'test', status: 'disabled' },
  { enabled: 1, env: 'test', status: 'sent' },
])(
  'what test mode "sent" is $status where e-invoicing is $enabled, $env',
  async ({ enabled, env, status }) => {
    const code = (content: object) => btoa(JSON.stringify(content));
    const orders = await afterLaunch(
      `INSERT OR IGNORE INTO business_settings (id, business_name) VALUES (1, '');
     UPDATE business_settings SET jofotara_enabled = ${enabled}, jofotara_env = '${env}';
     UPDATE jofotara_counter SET last_number = 2;
     ${order('practised', { jofotara_status: 'sent', jofotara_qr: code({ mock: true, uuid: 'u', total: 4 }) })}
     ${order('real', { jofotara_status: 'sent', jofotara_qr: code({ seller: 'Salt & Thyme' }) })}`,
      'SELECT id, jofotara_status FROM orders ORDER BY id',
    );
    expect(orders).toEqual([
      { id: 'practised', jofotara_status: status },
      { id: 'real', jofotara_status: 'sent' },
    ]);
  },
);

test.each([
  { written: ' hot drinks', meant: 'Hot Drinks' },
  { written: 'grills', meant: 'grills' }, // "Grills" is another category
  { written: ' grills ', meant: 'grills' },
  { written: 'GRILLS', meant: 'Grills' },
  { written: ' Soups ', meant: 'Soups' }, // there is no such category
])('a product filed under $written is in $meant', async ({ written, meant }) => {
  const products = await afterLaunch(
    `INSERT INTO categories (id, name) VALUES ('1', 'Grills'), ('2', 'grills');
     INSERT INTO products (id, name, price, category) VALUES ('p', 'Something', 1, '${written}');`,
    'SELECT category FROM products',
  );
  expect(products).toEqual([{ category: meant }]);
});

test('a barcode is kept as the scanner reads it, unless another product scans so', async () => {
  const products = await afterLaunch(
    `DELETE FROM sync_markers;
     INSERT INTO products (id, name, price, category, barcode, case_barcode) VALUES
       ('1', 'Tea', 1, '', '٦٢٥١', '۶۲'), ('2', 'Milk', 1, '', '٧٧', NULL), ('3', 'Salt', 1, '', '77', ''),
       ('4', 'Rice', 1, '', '6 251000 012218', '''6253'), ('5', 'Soap', 1, '', '-', '\u200e6254'), ('6', 'Oil', 1, '', '6.251E+12', NULL);`,
    'SELECT barcode, case_barcode FROM products ORDER BY id',
  );
  expect(products).toEqual([
    { barcode: '6251', case_barcode: '62' },
    { barcode: '٧٧', case_barcode: null },
    { barcode: '77', case_barcode: '' },
    { barcode: '6251000012218', case_barcode: '6253' },
    { barcode: null, case_barcode: '6254' },
    { barcode: null, case_barcode: null },
  ]);
});

test('orders from before there were channels and order types are given theirs', async () => {
  const orders = await afterLaunch(
    `INSERT INTO sales_channels (id, name, count_cash_immediately) VALUES ('platform', 'Platform', 0);
     INSERT INTO sales_channels (id, name) VALUES ('counter', 'Second counter');
     ${order('1 on a table', { table_id: 't1', sales_channel_id: 'platform' })}
     ${order('2 by a platform', { sales_channel_id: 'platform' })}
     ${order('3 at a counter', { sales_channel_id: 'counter' })}
     ${order('4 channel gone', { sales_channel_id: 'gone' })}
     ${order('5 known', { sales_channel_id: 'platform', order_type: 'takeaway' })}`,
    'SELECT id, order_type AS type FROM orders ORDER BY id',
  );
  expect(orders).toEqual([
    { id: '1 on a table', type: 'dine_in' },
    { id: '2 by a platform', type: 'delivery' },
    { id: '3 at a counter', type: 'dine_in' },
    { id: '4 channel gone', type: 'takeaway' },
    { id: '5 known', type: 'takeaway' },
  ]);
});

test('what a company owes is told by its account, which only an order on its method is given', async () => {
  const owed = { payment_status: 'unpaid', payment_method: 'Company', status: 'Preparing' };
  const orders = await afterLaunch<{ account: string | null }>(
    `INSERT INTO settlement_accounts (id, name, type) VALUES ('c', 'Company', 'receivable'), ('app', 'App', 'receivable');
     INSERT INTO sales_channels (id, name, settlement_account_id) VALUES ('app', 'App', 'app');
     INSERT INTO payment_methods (id, name, kind, settlement_account_id)
     VALUES ('1', 'Company', 'receivable', 'c'), ('2', 'Voucher', 'paid', NULL);
     ${order('1 in the kitchen', owed)}
     ${order('2 stays on its own', { ...owed, settlement_account_id: 'app' })}
     ${order('3 void', { ...owed, status: 'Cancelled' })}
     ${order('4 bill of an app', { ...owed, payment_method: '', sales_channel_id: 'app' })}
     ${order('5 paid', { payment_method: 'Voucher' })}`,
    'SELECT settlement_account_id AS account FROM orders ORDER BY id',
  );
  expect(orders.map(({ account }) => account)).toEqual(['c', 'app', null, null, null]);
});

test('a file without a default channel gets one, with the prices and orders that had none', async () => {
  const orders = await afterLaunch(
    `DELETE FROM sales_channels;
     INSERT INTO products (id, name, price, category) VALUES ('p', 'Tea', 0.75, 'Hot Drinks');
     ${order('old', {})}`,
    `SELECT orders.sales_channel_id AS channel, order_type AS type, price
       FROM orders, channel_prices WHERE channel_prices.sales_channel_id = orders.sales_channel_id`,
  );
  expect(orders).toEqual([{ channel: 'sc_restaurant', type: 'dine_in', price: 0.75 }]);
});

test('a fix over all orders is tried again when it failed, and never after it was done', async () => {
  const file = scratchFile();
  const payments = () => launch(file, db => db.all<{ id: string }>('SELECT id FROM order_payments'));
  const reported = vi.spyOn(console, 'error').mockImplementation(() => {});
  await launch(file, db =>
    db.exec(`DELETE FROM sync_markers; ${order('1', {})}
             CREATE TRIGGER stop BEFORE INSERT ON order_payments BEGIN SELECT RAISE(ABORT, 'not now'); END;`),
  );

  expect(await payments()).toEqual([]);
  expect(reported.mock.calls).toEqual([['[migrate] payments of paid orders: not now']]);
  reported.mockRestore();

  editFile(file, 'DROP TRIGGER stop');
  expect(await payments()).toEqual([{ id: '1__p0' }]);
  await launch(file, db => db.exec(order('2', {})));
  expect(await payments()).toHaveLength(1);
});

test('a call whose id leads nowhere no longer takes in the later calls of its table', async () => {
  const call = (id: string) =>
    `INSERT INTO service_calls (id, table_id, status) VALUES ('${id}', 't', 'open');`;
  expect(
    await afterLaunch(call('..') + call('sc_1'), "SELECT id FROM service_calls WHERE status = 'open'"),
  ).toEqual([{ id: 'sc_1' }]);
});

test('a table that was deleted before has the name under which it was last sold at', async () => {
  const at = (table_id: string | null, table_name: string, date: string) =>
    order(date, { table_id, table_name, date });
  const tables = await afterLaunch(
    `INSERT INTO dining_tables (id, name) VALUES ('new', 'T5');
     ${at('old', 'Terrace', '2023-01-01')}${at('old', 'T5', '2023-01-02')}
     ${at('new', 'T5', '2023-01-03')}${at(null, 'Rana', '2023-01-04')}`,
    'SELECT id, name FROM deleted_tables',
  );
  expect(tables).toEqual([{ id: 'old', name: 'T5' }]);
});

test('who left a table of late is known after the update: by a move, to another bill, and with their payment', async () => {
  const at = new Date(Date.now() - 60_000).toISOString();
  const sqliteAt = at.slice(0, 19).replace('T', ' ');
  const bill = (id: string, table_id: string | null, more = {}) =>
    order(id, { table_id, date: at, status: 'Pending', payment_status: 'unpaid', ...more });
  const isPaid = { payment_status: 'paid', status: 'Completed' };
  const event = (kind: string, id: string, payload: object) =>
    `INSERT INTO ledger_events (kind, event_id, order_id, payload, created_at)
     VALUES ('${kind}', '${kind}-${id}', '${id}', '${JSON.stringify(payload)}', '${sqliteAt}');`;
  const stays = await afterLaunch(
    `${bill('moved', 'T2')} ${bill('host', 'T3')} ${bill('joined', 'T4', { status: 'Cancelled' })}
     ${bill('paid', 'T5', isPaid)} ${bill('sits', 'T6')}
     INSERT INTO dining_tables (id, name) VALUES ('T6', 'Six');
     ${bill('sat there before', 'T6', isPaid)} ${bill('waits for it', null, { table_name: 'Six' })}
     ${event('settle', 'sat there before', {})}
     ${event('table_move', 'moved', { from_table_id: 'T1' })} ${event('round_add', 'host', { merged_from: 'joined' })}
     ${event('round_add', 'sits', {})} ${event('void', 'joined', { reason: 'merge' })} ${event('settle', 'paid', {})}`,
    "SELECT table_id, order_id, until <> '' AS has_left FROM table_stays ORDER BY table_id",
  );
  expect(stays).toEqual([
    { table_id: 'T1', order_id: 'moved', has_left: 1 },
    { table_id: 'T4', order_id: 'host', has_left: 0 },
    { table_id: 'T5', order_id: 'paid', has_left: 1 },
    { table_id: 'T6', order_id: 'sat there before', has_left: 1 },
  ]);
});

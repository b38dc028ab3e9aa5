import { expect, test } from 'vitest';
import { addRow } from '../../test/makers';
import { openTestShop, type TestShop } from '../../test/shop';
import type { Driver } from '../db';
import type { Rows } from '../db/rows';
import { getTaxRate, sumEmbeddedTax } from '../sales/tax';
import { profitOverheads } from './overheads';
import { buildProfitLedger } from './profitLedger';

const MARCH = {
  where: 'o.date >= ? AND o.date < ?',
  params: ['2026-03-01', '2026-04-01'],
  tzOffsetMin: -180,
};

async function add(shop: TestShop, table: keyof Rows, rows: Record<string, string | number>[]) {
  for (const row of rows) await addRow(shop, table, row);
}

async function taxedShop(): Promise<TestShop> {
  const shop = await openTestShop();
  await shop.db.run('UPDATE business_settings SET tax_enabled = 1, tax_rate = 16');
  const items = JSON.stringify([{ id: 'tea', name: 'Tea', price: 5, quantity: 2, cost: 1 }]);
  const exempt = JSON.stringify([{ id: 'milk', name: 'Milk', price: 4, quantity: 1, tax_exempt: 1 }]);
  const date = '2026-03-31T20:30:00.000Z';
  await add(shop, 'orders', [
    { id: 'paid', total: 11.6, date, items, cogs_total: 1, shift_id: 's1', discount_total: 0.5 },
    { id: 'credit', total: 4, date, items: exempt, payment_status: 'unpaid', shift_id: 's2' },
    { id: 'open', total: 11.6, date, items, status: 'Pending', payment_status: 'unpaid', shift_id: 's1' },
    { id: 'void', total: 11.6, date, items, status: 'Cancelled', shift_id: 's1' },
    { id: 'april', total: 11.6, date: '2026-04-01T08:00:00.000Z', items, shift_id: 's1' },
  ]);
  await add(shop, 'order_returns', [
    {
      id: 'r1',
      order_id: 'paid',
      amount: 5.8,
      items: '[{"index":0,"quantity":1}]',
      created_at: '2026-04-02',
    },
    { id: 'r2', order_id: 'void', amount: 5.8, items: '[]' },
  ]);
  return shop;
}

test('the ledger holds the sales of its window, with refunds that came later', async () => {
  const { db } = await taxedShop();
  const { taxRate, records } = await buildProfitLedger(db, MARCH);
  expect(taxRate).toBe(16);
  expect(records).toEqual([
    expect.objectContaining({
      id: 'paid',
      ymd: '2026-03-31',
      hour: 23,
      net: expect.closeTo(10, 9),
      refund_gross: 5.8,
      profit: expect.closeTo(4, 9),
      discounted: true,
      returned: true,
      unpaid: false,
      branch_id: '',
    }),
    expect.objectContaining({ id: 'credit', tax: 0, returned: false, unpaid: true, unknown_cost: true }),
  ]);
  expect(records[0]!.lines).toBeUndefined();
  const withLines = await buildProfitLedger(db, { ...MARCH, withLines: true });
  expect(withLines.records[0]!.lines).toMatchObject([{ id: 'tea', qty_returned: 1 }]);
});

test('the tax of a window comes in one sum or by group', async () => {
  const { db } = await taxedShop();
  const rate = await getTaxRate(db);
  expect(await sumEmbeddedTax(db, MARCH.where, MARCH.params, rate)).toBeCloseTo(3.2, 9);
  const byShift = await sumEmbeddedTax(db, '1 = 1 OR 1 = 0', [], rate, { groupBy: 'o.shift_id' });
  expect([...byShift]).toEqual([
    ['s1', expect.closeTo(4.8, 9)],
    ['s2', 0],
  ]);
  expect(await sumEmbeddedTax(db, '1 = 1', [], 0)).toBe(0);
});

test('where branches have rates of their own, each order is read at its branch rate', async () => {
  const { db } = await taxedShop();
  await db.exec('ALTER TABLE orders ADD COLUMN branch_id TEXT');
  await db.run("UPDATE orders SET branch_id = 'b1' WHERE id = 'paid'");
  const rates = (tax_mode: string, tax_rate_override: number | null) =>
    new Map([
      ['b1', { id: 'b1', tax_mode, tax_rate_override, service_mode: '', service_rate_override: null }],
    ]);
  const hosted = (overrides: ReturnType<typeof rates>): Driver => ({
    ...db,
    branchTaxOverrides: async () => overrides,
    branchSettingsOverlay: async () => overrides.get('b1')!,
  });
  const paid: [string, string[]] = ["o.id IN ('paid', 'april')", []];
  expect(await sumEmbeddedTax(hosted(rates('off', null)), ...paid, 16)).toBeCloseTo(1.6, 9);
  expect(await sumEmbeddedTax(hosted(rates('', 4)), ...paid, 0)).toBeCloseTo(1.6 + (11.6 * 4) / 104, 9);
  expect(await getTaxRate(hosted(rates('', 4)))).toBe(4);
  expect(await getTaxRate(hosted(rates('off', null)))).toBe(0);
});

test('below gross profit lie running costs without reclaimable tax, and lost stock', async () => {
  const shop = await openTestShop();
  const expense = { description: '', type: 'operating', date: '2026-03-01T00:00:00.000Z' };
  await add(shop, 'expenses', [
    { ...expense, id: 'rent', amount: 500 },
    {
      ...expense,
      id: 'power',
      amount: 116,
      tax_invoice: 1,
      tax_amount: 16,
      date: '2026-03-31T00:00:00.000Z',
    },
    { ...expense, id: 'voided', amount: 20, voided_at: '2026-03-02' },
    { ...expense, id: 'goods', amount: 20, type: 'purchase' },
    { ...expense, id: 'april', amount: 20, date: '2026-04-01T00:00:00.000Z' },
  ]);
  await add(shop, 'inventory', [
    { id: 'milk', name: 'Milk', unit: 'l', quantity: 9, avg_cost: 1.2, lastUpdated: '' },
  ]);
  const loss = { inventory_id: 'milk', delta: -2.5, reason: 'waste', created_at: '2026-03-10T22:00:00.000Z' };
  await add(shop, 'stock_adjustments', [
    { ...loss, id: '1' },
    { ...loss, id: '2', inventory_id: 'gone' },
    { ...loss, id: '3', reason: 'stocktake' },
    { ...loss, id: '4', created_at: '2026-04-01T00:00:00.000Z' },
  ]);
  const march = {
    fromYmd: '2026-03-01',
    toYmd: '2026-03-31',
    wasteFromISO: '2026-02-28T21:00:00.000Z',
    wasteToISO: '2026-03-31T21:00:00.000Z',
    tzOffsetMin: -180,
  };
  expect(await profitOverheads(shop.db, { ...march, taxRate: 16 })).toEqual({
    operating: 600,
    waste: 3,
    operatingByYmd: new Map([
      ['2026-03-01', 500],
      ['2026-03-31', 100],
    ]),
    wasteByYmd: new Map([['2026-03-11', 3]]),
  });
  expect(await profitOverheads(shop.db, { ...march, toYmd: '9999-12-31' })).toMatchObject({ operating: 636 });
  await shop.db.exec('DROP TABLE stock_adjustments');
  expect(await profitOverheads(shop.db, march)).toMatchObject({ operating: 616, waste: 0 });
});

import { expect, test } from 'vitest';
import { type StockRow, stockStatus } from '../../../shared/web/storageAreas';
import { fillOf, mergeStockRows, shortfallOf } from './mergedStock';

const row = (id: string, quantity: number, min_level: number, par_level = 0, branch_id = 'a'): StockRow => ({
  ...{ id, name: id, unit: 'kg', category: null },
  ...{ quantity, min_level, par_level, branch_id },
});

test.each([
  { qty: 0, min: 0, par: 0, status: 'out', order: 0 },
  { qty: 3, min: 0, par: 10, status: 'ok', order: 0, fill: 30 },
  { qty: 3, min: 3, par: 10, status: 'low', order: 7, fill: 30 },
  { qty: -2, min: 0, par: 10, status: 'out', order: 12, fill: 0 },
  { qty: -2, min: 1, par: 0, status: 'out', order: 0 },
  { qty: 25, min: 3, par: 10, status: 'ok', order: 0, fill: 100 },
])('$qty on hand, reorder at $min, target $par: $status, order $order', ({ qty, min, par, ...wanted }) => {
  const item = mergeStockRows([row('rice', qty, min, par)]).items[0]!;
  expect({
    status: stockStatus(item),
    order: shortfallOf(item),
    fill: par ? fillOf(item) : undefined,
  }).toEqual(wanted);
});

test('the locations of one item add their quantities and keep the highest levels', () => {
  expect(mergeStockRows([row('سكر', 4, 2, 9), row('أرز', 1, 0), row('سكر', 6, 5, 8, 'b')])).toMatchObject({
    items: [{ id: 'أرز' }, { id: 'سكر', qty: 10, min: 5, par: 9, locations: 2, category: '' }],
    branches: 2,
  });
});

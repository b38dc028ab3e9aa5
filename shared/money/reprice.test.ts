import { describe, expect, test } from 'vitest';
import { repriceOrder, type StoredMoney } from './reprice';
import { shareOut } from './shareOut';

const rules = { offers: [], servicePercent: 0, taxRate: 0, now: new Date('2026-03-01T10:00:00Z') };
const line = (price: number, fields: object = {}) => ({ price, quantity: 1, ...fields });
const stored = (fields: Partial<StoredMoney> & { lines: object[] }): StoredMoney => ({
  items: JSON.stringify(fields.lines),
  discount_total: 0,
  promotion_discount: 0,
  applied_promotions: '',
  service_charge_total: 0,
  loyalty_discount: 0,
  tax_rate: null,
  ...fields,
});

describe('the discount on the whole bill', () => {
  const order = stored({
    lines: [line(10, { lineDiscount: { type: 'fixed', value: 1 } })],
    discount_total: 3,
  });
  test.each([
    { why: 'stays, apart from those of the lines', change: {}, total: 7, discountTotal: 3 },
    { why: 'is never more than the lines', lines: [line(1.5)], change: {}, total: 0, discountTotal: 1.5 },
    { why: 'is replaced', change: { invoiceDiscount: 0 }, total: 9, discountTotal: 1 },
    { why: 'grows', change: { addInvoiceDiscount: 2 }, total: 5, discountTotal: 5 },
    { why: 'does not shrink by adding', change: { addInvoiceDiscount: -2 }, total: 7, discountTotal: 3 },
  ])('$why', ({ lines = JSON.parse(order.items), change, total, discountTotal }) => {
    expect(repriceOrder(order, lines, rules, change)).toMatchObject({ total, discountTotal });
  });
});

test('what a deleted offer gave stays, as far as the lines go', () => {
  const applied = [{ id: 'gone', name: 'Two for one', units: 1, amount: 2 }];
  const order = stored({
    lines: [line(10)],
    promotion_discount: 2,
    applied_promotions: JSON.stringify(applied),
  });
  expect(repriceOrder(order, [line(5)], rules)).toMatchObject({ total: 3, promo: { discount: 2, applied } });
  expect(repriceOrder(order, [line(1)], rules)).toMatchObject({ total: 0, promo: { discount: 1 } });
});

test.each([
  { prices: 'with tax on top', fields: {}, total: 10.44 },
  { prices: 'with menu prices', fields: { price_includes_tax: 1 }, total: 9 },
])('points pay after the discounts, $prices', ({ fields, total }) => {
  const order = stored({ lines: [line(10, fields)], loyalty_discount: 1 });
  expect(repriceOrder(order, [line(10, fields)], { ...rules, taxRate: 16 }).total).toBe(total);
  expect(repriceOrder(order, [line(0.5, fields)], { ...rules, taxRate: 16 }).total).toBe(0);
});

test.each([
  { amount: 6, weights: [7, 3], parts: [4.2, 1.8] },
  { amount: 10, weights: [1, 1, 1], parts: [3.333, 3.334, 3.333] },
  { amount: 0.002, weights: [1, 1, 1, 1], parts: [0.001, 0, 0.001, 0] },
  { amount: 5, weights: [0, 0], parts: [0, 5] },
])('$amount shared out by $weights', ({ amount, weights, parts }) => {
  expect(shareOut(amount, weights)).toEqual(parts);
});

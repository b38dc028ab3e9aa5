import { expect, test } from 'vitest';
import { openTestShop } from '../../test/shop';
import { storeBarcodeFromSeq } from './barcodes';

test.each([
  [1, '77000019'],
  [0, '77000019'],
  [Number.NaN, '77000019'],
  [12_345, '77123459'],
  [99_999, '77999993'],
  [100_000, '771000001'],
])('the shop’s own barcode number %d is %s', (seq, code) => {
  expect(storeBarcodeFromSeq(seq)).toBe(code);
});

test('a code that a product has already is not given out again', async () => {
  const shop = await openTestShop();
  const tea = { name: 'Tea', price: 1, category: 'Food' };
  await shop.post('/api/products', { ...tea, case_barcode: '77000019' });
  const all = await Promise.all([1, 2, 3].map(() => shop.post('/api/products/generate-barcode')));
  expect(all.map(({ body }) => body.barcode).sort()).toEqual([2, 3, 4].map(storeBarcodeFromSeq));

  const { body } = await shop.post('/api/products', { ...tea, auto_barcode: true });
  expect(body.product.barcode).toBe(storeBarcodeFromSeq(5));
  const typed = await shop.post('/api/products', { ...tea, auto_barcode: true, barcode: '5' });
  expect(typed.body.product.barcode).toBe('5');
  expect(
    (await shop.post('/api/products', { ...tea, auto_barcode: 'true' })).body.product.barcode,
  ).toBeNull();

  await shop.db.run('DELETE FROM business_settings');
  expect(await shop.post('/api/products/generate-barcode')).toMatchObject({
    status: 500,
    body: { error: 'Could not generate a barcode.' },
  });
  expect(await shop.post('/api/products', { ...tea, auto_barcode: true })).toMatchObject({
    status: 201,
    body: { product: { barcode: null } },
  });
});

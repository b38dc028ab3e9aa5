import { expect, test } from 'vitest';
import { makeCustomer, makeProduct, makeSupplier } from '../../../test/makers';
import { openTestShop } from '../../../test/shop';
import { insertRow } from '../row';
import type { Rows } from '../rows';
import { tables } from '.';

// `protecting` are the tables whose rows keep a customer or supplier from being deleted.
test.each([
  {
    kind: 'products',
    make: makeProduct,
    column: 'product_id',
    protecting: [],
    kept: [
      ...['modifier_options', 'product_batches', 'purchase_order_lines', 'purchase_return_lines'],
      ...['stock_adjustments', 'stocktake_lines'],
    ],
  },
  {
    kind: 'customers',
    make: makeCustomer,
    column: 'customer_id',
    protecting: ['orders'],
    kept: ['loyalty_ledger', 'reservations'],
  },
  {
    kind: 'suppliers',
    make: makeSupplier,
    column: 'supplier_id',
    protecting: ['expenses', 'purchase_orders', 'purchase_returns'],
    kept: [],
  },
])('when $kind are deleted, only the tables listed here keep rows that name them', async deletion => {
  const { kind, make, column, protecting, kept } = deletion;
  const shop = await openTestShop();
  const id = await make(shop);
  const naming = tables
    .filter(({ columns }) => columns.some(({ name }) => name === column))
    .filter(({ name }) => !protecting.some(table => table === name));
  for (const { name, columns } of naming) {
    const row = Object.fromEntries(columns.map(column => [column.name, id]));
    await insertRow(shop.db, name as keyof Rows, row);
  }
  expect((await shop.delete(`/api/${kind}/${id}`)).body).toEqual({ success: true });
  const left = [];
  for (const { name } of naming) if ((await shop.rows(name, `${column} = ?`, id)).length > 0) left.push(name);
  expect(left.sort(), 'delete the rows too, or list their table here').toEqual(kept);
});

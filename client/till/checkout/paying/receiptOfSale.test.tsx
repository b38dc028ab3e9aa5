import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { BlockReceiptView } from '../../../receipts/design/BlockReceiptView';
import { normalizeReceiptLayout } from '../../../receipts/design/layout';
import { createCart } from '../../cart/cart';
import type { SalesChannel } from '../../cart/channels';
import type { Payment } from './payment';
import { receiptOfSale } from './receiptOfSale';

const booked = { id: 'order', seq: 1, total: 3.5, pointsEarned: 0, invoice: null, warnings: [] };
const layout = normalizeReceiptLayout({ enabled: true, blocks: [{ id: 'payment', visible: false }] });

test.each<{ sold: string; method: string; channel: Partial<SalesChannel>; says: boolean }>([
  { sold: 'that is paid when it is handed over', method: '', channel: {}, says: true },
  { sold: 'that is paid now', method: 'Cash', channel: {}, says: false },
  { sold: 'that a delivery app pays', method: '', channel: { count_cash_immediately: 0 }, says: false },
])('where the receipt hides the payment, an order $sold says "Not paid yet": $says', async row => {
  const { actions, view } = createCart();
  const channel = { id: 'shop', name: 'Shop', is_active: 1, is_default: 1, count_cash_immediately: 1 };
  actions.setChannels([{ ...channel, ...row.channel } as SalesChannel]);
  actions.addToCart({ id: 'cake', name: 'Cake', category: 'Sweets', price: 3.5 });
  const payment: Payment = { method: row.method, print: true };
  const terms = { paidNow: row.method !== '', detailsMode: null };
  const receipt = receiptOfSale({ sold: view(), payment, terms, cashier: null, approval: null }, booked);
  const paper = renderToStaticMarkup(<BlockReceiptView receipt={receipt} layout={layout} />);
  expect(/Not paid yet|لم يُدفع بعد/.test(paper)).toBe(row.says);
});

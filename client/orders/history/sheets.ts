import { r3 } from '../../../shared/money/fils';
import { isCancelled, type LoggedOrder } from '../../../shared/orders/log';
import type { ExcelRow } from '../../app/desktop';
import { formatDateTime } from '../../ui/format';
import { numberOfOrder } from './columns';

/** A row of the workbook, which is in English in both languages. */
export function exportRowOf(order: LoggedOrder): ExcelRow {
  const unpaid = order.payment_status === 'unpaid';
  return {
    'Invoice ID': numberOfOrder(order),
    'Date / Time': formatDateTime(order.date),
    'Sales Channel': order.sales_channel_name || '—',
    'Order Type': order.order_type || '—',
    Table: order.table_name || '—',
    'Items Sold': order.items
      .filter(Boolean)
      .map(({ name, quantity }) => `${name} x${quantity}`)
      .join(', '),
    'Total Amount (JOD)': r3(order.total),
    'Payment Method': unpaid ? 'Receivable' : order.payment_method || 'Cash',
    'Payment Status': unpaid ? 'Unpaid' : 'Paid',
    'Order Status': order.status || '—',
    Cashier: order.cashier_name || '—',
  };
}

type ItemSold = { key: string; name: string; quantity: number; amount: number };

/** By product, before discounts and tax; the most sold first. */
export function itemsSoldOf(orders: LoggedOrder[]): ItemSold[] {
  const sold = new Map<string, ItemSold>();
  const lines = orders.flatMap(order => (isCancelled(order) ? [] : order.items.filter(Boolean)));
  for (const { id, name = '', price, quantity } of lines) {
    const key = id ? `id:${id}` : `name:${name}`;
    const item = sold.get(key) ?? { key, name, quantity: 0, amount: 0 };
    sold.set(key, { ...item, quantity: item.quantity + quantity, amount: item.amount + price * quantity });
  }
  return [...sold.values()].sort((a, b) => b.quantity - a.quantity);
}

import { placeholders } from '../db/bulk';
import type { Transaction } from '../db/contract';
import type { OrderRow } from '../db/rows';

const COLUMNS = [
  'id',
  'order_seq',
  'total',
  'date',
  'items',
  'payment_method',
  'cashier_id',
  'cashier_name',
  'sales_channel_id',
  'settlement_account_id',
  'status',
  'payment_status',
  'shift_id',
  'business_day_id',
  'customer_id',
  'customer_name',
  'customer_phone',
  'delivery_address',
  'due_at',
  'table_id',
  'table_name',
  'order_type',
  'guest_count',
  'waiter_id',
  'waiter_name',
  'promotion_discount',
  'applied_promotions',
  'discount_total',
  'service_charge_total',
  'tax_rate',
  'cogs_total',
  'loyalty_discount',
  'loyalty_points_used',
  'loyalty_points_earned',
  'jofotara_status',
  'jofotara_invoice_type',
] as const;

/** What an order is born with; the other columns are for what happens to it later. */
export type NewOrder = Pick<OrderRow, (typeof COLUMNS)[number]>;

const INSERT = `INSERT INTO orders (${COLUMNS.join(', ')}) VALUES (${placeholders(COLUMNS.length)})`;

export async function insertOrder(tx: Transaction, order: NewOrder): Promise<void> {
  await tx.run(
    INSERT,
    COLUMNS.map(column => order[column]),
  );
}

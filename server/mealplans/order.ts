import type { MealPlanMethod } from '../../shared/money/paymentMethods';
import type { OrderLine } from '../../shared/orders/lines';
import type { Transaction } from '../db/contract';
import { insertRow } from '../db/row';
import { nextOrderSeq } from '../orders/numbers';
import { getTaxRate } from '../sales/tax';
import { getSettings } from '../settings/record';
import { ensureOpenShift } from '../shifts/ensureShift';
import type { Person } from '../shifts/people';
import type { DrawerScope } from '../shifts/scope';

type SubscriptionOrder = {
  id: string;
  total: number;
  cogs: number;
  date: string;
  lines: OrderLine[];
  method: MealPlanMethod;
  cashier: Person;
};

/** Books a plan's sale or one of its meals as a finished order, without a payment row. Gives its daily number. */
export async function recordSubscriptionOrder(
  tx: Transaction,
  { id, total, cogs, date, lines, method, cashier }: SubscriptionOrder,
  drawer: Partial<DrawerScope>,
): Promise<number> {
  const who = { cashier_id: cashier.id, cashier_name: cashier.name };
  const shift = await ensureOpenShift(tx, { ...who, ...drawer });
  const order_seq = await nextOrderSeq(tx, shift.business_day_id, date);
  await insertRow(tx, 'orders', {
    id,
    order_seq,
    total,
    date,
    items: JSON.stringify(lines),
    payment_method: method,
    ...who,
    status: 'Completed',
    payment_status: 'paid',
    shift_id: shift.id,
    business_day_id: shift.business_day_id,
    order_type: 'dine_in',
    cogs_total: cogs,
    tax_rate: await getTaxRate(tx),
    ...(await getSettings(tx, ['jofotara_invoice_type'])),
  });
  return order_seq;
}

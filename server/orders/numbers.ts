import { addDaysYmd } from '../../shared/days';
import type { Transaction } from '../db';

/**
 * The next receipt number of a business day; of a calendar day in UTC for an order that belongs to none. Take it
 * in the transaction that books the order, or two sales get the same one.
 */
export async function nextOrderSeq(
  tx: Transaction,
  businessDayId: string | null,
  date: string,
): Promise<number> {
  const day = date.slice(0, 10);
  await tx.seqLock(businessDayId ? `day:${businessDayId}` : `cal:${day}`);
  const last = businessDayId
    ? await tx.get<{ seq: number | null }>(
        'SELECT MAX(order_seq) AS seq FROM orders WHERE business_day_id = ?',
        businessDayId,
      )
    : await tx.get<{ seq: number | null }>(
        'SELECT MAX(order_seq) AS seq FROM orders WHERE business_day_id IS NULL AND date >= ? AND date < ?',
        `${day}T00:00:00.000Z`,
        `${addDaysYmd(day, 1)}T00:00:00.000Z`,
      );
  return (last?.seq ?? 0) + 1;
}

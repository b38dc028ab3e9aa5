import { placeholders } from '../db/bulk';
import type { Driver, Transaction } from '../db/contract';
import type { ShiftRow } from '../db/rows';
import { textOf } from '../sales/sale';
import { closeDrawer } from './closeDrawer';
import { SYSTEM } from './people';

/* A till tells late that it has closed. Until then the web's drawer, which closes with the tills', was used on. */

/** All that is booked in a drawer, and the column that says when. */
const BOOKED = {
  orders: 'date',
  order_payments: 'created_at',
  order_returns: 'created_at',
  cash_movements: 'created_at',
};

/** When something was booked in these drawers since then, the earliest first. */
export async function usesSince(db: Driver, drawers: ShiftRow[], since: string): Promise<string[]> {
  if (drawers.length === 0) return [];
  const uses: string[] = [];
  for (const [table, time] of Object.entries(BOOKED)) {
    const rows = await db.all<{ at: unknown }>(
      `SELECT ${time} AS at FROM ${table} WHERE shift_id IN (${placeholders(drawers.length)}) AND ${time} >= ?`,
      [...drawers.map(({ id }) => id), since],
    );
    uses.push(...rows.map(({ at }) => textOf(at)));
  }
  return uses.sort();
}

/** Closes a drawer that nobody counts at this time, or when it was last used after that. */
export async function closeAfterLastUse(tx: Transaction, drawer: ShiftRow, at: string): Promise<void> {
  const lastUse = (await usesSince(tx, [drawer], at)).at(-1);
  await closeDrawer(tx, drawer, { by: SYSTEM, at: lastUse ?? at });
}

/** Puts what was booked in a drawer since then into another shift, and with it into that one's day. */
export async function moveUsesSince(
  tx: Transaction,
  from: ShiftRow,
  since: string,
  to: ShiftRow,
): Promise<void> {
  // A bill of the evening that was settled later lies in the drawer of its settling.
  await tx.run(
    `UPDATE orders SET shift_id = ?, business_day_id = ?
      WHERE shift_id = ? AND (date >= ? OR EXISTS
              (SELECT 1 FROM order_payments p WHERE p.order_id = orders.id AND p.created_at >= ?))`,
    [to.id, to.business_day_id, from.id, since, since],
  );
  for (const table of ['order_payments', 'order_returns']) {
    await tx.run(
      `UPDATE ${table} SET shift_id = ?, business_day_id = ? WHERE shift_id = ? AND created_at >= ?`,
      [to.id, to.business_day_id, from.id, since],
    );
  }
  await tx.run(
    'UPDATE cash_movements SET shift_id = ? WHERE shift_id = ? AND created_at >= ?',
    to.id,
    from.id,
    since,
  );
}

import { nowIso, sqliteTime } from '../../clock';
import type { Driver, Transaction } from '../../db/contract';
import { closeDrawer } from '../../shifts/closeDrawer';
import { closeDay } from '../../shifts/days';
import { SYSTEM } from '../../shifts/people';
import { getOpenDay, openShifts } from '../../shifts/queries';
import { nextSeq } from '../ledger/backlog';

/**
 * Whether the file came here with another computer's backup, and nobody has worked on it since. Then what is open in it
 * is open at the shop that made the backup. Such a restore takes the device's id off the last envelope. A customer who is
 * added is no work.
 */
export async function isOpenElsewhere(db: Driver): Promise<boolean> {
  const last = await db.get<{ device_id: string }>(
    "SELECT device_id FROM ledger_events WHERE kind <> 'customer_upsert' ORDER BY seq DESC LIMIT 1",
  );
  return last?.device_id === '';
}

/**
 * Closes the drawer and the day in this file alone. The cloud is not told, or it would close them at the other shop.
 *
 * This does not count as work, so that a computer that was linked to a wrong branch can go back.
 */
export async function endDayHereAlone(tx: Transaction): Promise<void> {
  const firstUntold = await nextSeq(tx);
  const end = { by: SYSTEM, at: nowIso() };
  for (const shift of await openShifts(tx)) await closeDrawer(tx, shift, end);
  const day = await getOpenDay(tx);
  if (day) await closeDay(tx, day, { ...end, auto: true });
  await tx.run(
    "UPDATE ledger_events SET pushed_at = ?, device_id = '' WHERE seq >= ?",
    sqliteTime(),
    firstUntold,
  );
}

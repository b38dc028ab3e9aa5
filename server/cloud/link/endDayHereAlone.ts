import { nowIso, sqliteTime } from '../../clock';
import type { Transaction } from '../../db/contract';
import { closeDrawer } from '../../shifts/closeDrawer';
import { closeDay } from '../../shifts/days';
import { SYSTEM } from '../../shifts/people';
import { getOpenDay, openShifts } from '../../shifts/queries';
import { nextSeq } from '../ledger/backlog';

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

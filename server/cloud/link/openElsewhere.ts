import { nowIso, sqliteTime } from '../../clock';
import type { Driver, Transaction } from '../../db/contract';
import { closeDrawer } from '../../shifts/closeDrawer';
import { closeDay } from '../../shifts/days';
import { SYSTEM } from '../../shifts/people';
import { getOpenDay, openShifts } from '../../shifts/queries';
import { nextSeq } from '../ledger/backlog';

/**
 * Whether another computer has made the last sale in this file, or whatever else the cloud heard of. The file came here
 * with a backup, and nobody has worked on it since. So what is open in it is open at the shop that made the backup.
 */
export async function isOpenElsewhere(db: Driver): Promise<boolean> {
  const last = await db.get<{ made_on: string; here: string }>(
    `SELECT event.device_id AS made_on, own.device_id AS here
       FROM ledger_events event, device_identity own
      WHERE event.kind <> 'customer_upsert'
      ORDER BY event.seq DESC LIMIT 1`,
  );
  return last !== undefined && last.made_on !== '' && last.made_on !== last.here;
}

/** Closes the drawer and the day in this file alone. The cloud is not told, or it would close them at the other shop. */
export async function endDayHereAlone(tx: Transaction): Promise<void> {
  const firstUntold = await nextSeq(tx);
  const end = { by: SYSTEM, at: nowIso() };
  for (const shift of await openShifts(tx)) await closeDrawer(tx, shift, end);
  const day = await getOpenDay(tx);
  if (day) await closeDay(tx, day, { ...end, auto: true });
  await tx.run('UPDATE ledger_events SET pushed_at = ? WHERE seq >= ?', sqliteTime(), firstUntold);
}

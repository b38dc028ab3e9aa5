import { inTransaction } from '../../../../server/db/contract';
import { readDayEnd } from '../../../../server/shifts/bodies';
import { closeDay } from '../../../../server/shifts/days';
import { getOpenDay, openShiftsOf } from '../../../../server/shifts/queries';
import { parseJsonObject } from '../../../../shared/json';
import { db } from '../../database/handle';

/* A till that ends the day while another's drawer is open here is right: that drawer only closes later. */

/** Instead of the day's end, which a drawer has refused. */
export const keepDayClose = (payload: object): Promise<void> =>
  inTransaction(db, async tx => {
    const day = await getOpenDay(tx);
    if (!day) return;
    await tx.run('DELETE FROM kept_day_closes WHERE id = ?', day.id);
    await tx.run('INSERT INTO kept_day_closes (id, payload) VALUES (?, ?)', day.id, JSON.stringify(payload));
  });

/** After a drawer has closed: ends the day, if that was the last one and a till has ended it before. */
export const endKeptDay = (): Promise<void> =>
  inTransaction(db, async tx => {
    await tx.seqLock('shifts');
    const day = await getOpenDay(tx);
    if (!day || (await openShiftsOf(tx, day.id)).length > 0) return;
    const kept = await tx.get<{ payload: string }>(
      'DELETE FROM kept_day_closes WHERE id = ? RETURNING payload',
      day.id,
    );
    if (!kept) return;
    const last = await tx.get<{ at: string }>(
      'SELECT MAX(closed_at) AS at FROM shifts WHERE business_day_id = ?',
      day.id,
    );
    await closeDay(tx, day, { ...readDayEnd(parseJsonObject(kept.payload)), at: last!.at });
  });

import { nowIso } from '../../../../server/clock';
import { inTransaction } from '../../../../server/db/contract';
import { genId } from '../../../../server/ids';
import { readDayEnd } from '../../../../server/shifts/bodies';
import { closeDay } from '../../../../server/shifts/days';
import { partDay } from '../../../../server/shifts/partDay';
import { getOpenDay, openShiftsOf } from '../../../../server/shifts/queries';
import { parseJsonObject } from '../../../../shared/json';
import { db } from '../../database/handle';

/* A till that ends the day while another's drawer is open here is right: that drawer only closes later. */

/** Instead of the day's end, which a drawer has refused. */
export const keepDayClose = (payload: object, toldAt: string | null): Promise<void> =>
  inTransaction(db, async tx => {
    const day = await getOpenDay(tx);
    if (!day) return;
    // A clock that stood wrong is no reason to keep the day open.
    const at = toldAt && toldAt >= day.opened_at && toldAt <= nowIso() ? toldAt : nowIso();
    await tx.run(
      'INSERT INTO kept_day_closes (id, ended_at, payload) VALUES (?, ?, ?)',
      genId(),
      at,
      JSON.stringify(payload),
    );
  });

/**
 * After a drawer has closed: parts the day where a till had ended it before the next drawer opened, and ends it if that
 * was the last one.
 */
export const endKeptDay = (): Promise<void> =>
  inTransaction(db, async tx => {
    await tx.seqLock('shifts');
    const kept = await tx.all<{ ended_at: string; payload: string }>(
      'SELECT ended_at, payload FROM kept_day_closes ORDER BY ended_at',
    );
    if (kept.length === 0) return;
    const ends = kept.map(({ ended_at, payload }) => ({
      ...readDayEnd(parseJsonObject(payload)),
      at: ended_at,
    }));
    const whole = await getOpenDay(tx);
    if (whole) await partDay(tx, whole.id, ends);
    const day = await getOpenDay(tx);
    const isOpen = day && (await openShiftsOf(tx, day.id)).length > 0;
    const end = day && ends.findLast(({ at }) => at >= day.opened_at);
    await tx.run('DELETE FROM kept_day_closes WHERE ended_at < ?', isOpen ? day.opened_at : '9999');
    if (!day || !end || isOpen) return;
    const last = await tx.get<{ at: string }>(
      'SELECT MAX(closed_at) AS at FROM shifts WHERE business_day_id = ?',
      day.id,
    );
    await closeDay(tx, day, { ...end, at: last!.at });
  });

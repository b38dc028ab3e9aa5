import type { Response } from 'express';
import { HOUR_MS } from '../../../server/clock';
import { generateRecurringExpenses } from '../../../server/expenses/recurring';
import { areaRouter } from '../../../server/http/router';
import type { DoneReply } from '../../../shared/replies';
import { db, inBusiness } from '../database/handle';
import type { Family } from '../family';
import { HAS_DESKTOP } from '../gate/place';

/** A desktop books its own monthly costs and sends them up, so its branch is left out. */
async function bookDueCosts(business_id: string): Promise<void> {
  const locations = await inBusiness({ business_id }, () =>
    db.all<{ branch_id: string }>(
      `SELECT id AS branch_id FROM branches
        WHERE ${HAS_DESKTOP} = 0 AND id IN (SELECT branch_id FROM recurring_expenses WHERE active = 1)`,
    ),
  );
  for (const { branch_id } of locations)
    await inBusiness({ business_id, branch_id }, () => generateRecurringExpenses(db));
}

const report = (error: Error) => console.error(`[Recurring expenses] failed: ${error.message}`);

async function bookForAll(): Promise<void> {
  for (const { id } of await db.all<{ id: string }>('SELECT id FROM businesses'))
    await bookDueCosts(id).catch(report);
}

const switches = areaRouter().post(
  '/businesses/:business/recurring-costs',
  async (req, res: Response<DoneReply>) => {
    await bookDueCosts(req.params.business);
    res.json({ success: true });
  },
);

export const family: Family = {
  switches,
  async start() {
    setInterval(() => bookForAll().catch(report), HOUR_MS).unref();
    await bookForAll().catch(report);
  },
};

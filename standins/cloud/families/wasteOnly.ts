import type { Response } from 'express';
import { readSnapshot } from '../../../server/db';
import { areaRouter } from '../../../server/http/router';
import { loss } from '../../../server/reports/people/loss';
import { pick } from '../../../shared/pick';
import type { WasteOfLosses } from '../../../shared/reports/loss';
import type { Family } from '../family';

const routes = areaRouter();

/** The waste report reads the reply of all losses, of which a stock controller may see the waste alone. */
routes.get('/reports/loss', async (req, res: Response<WasteOfLosses>, next) => {
  if (req.caller.role !== 'inventory') return next();
  const report = await readSnapshot(db => loss(db, { ...req.query }));
  res.json({
    ...pick(report, 'from', 'to', 'previous', 'waste'),
    totals: { waste: report.waste.cost },
    growth: report.growth && pick(report.growth, 'waste'),
  });
});

export const family: Family = { routes, access: { inventory: 'GET /reports/loss' } };

import { readSnapshot } from '../db';
import { normalizeMonth } from '../expenses/months';
import { areaRouter } from '../http/router';
import { costAnalysis } from './analysis';

export const costRoutes = areaRouter();

costRoutes.get('/cost-analysis', async (req, res) => {
  const month = normalizeMonth(req.query.month);
  res.json(await readSnapshot(db => costAnalysis(db, month)));
});

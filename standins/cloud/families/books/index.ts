import { readFields } from '../../../../server/http/body';
import { httpError } from '../../../../server/http/errors';
import { areaRouter } from '../../../../server/http/router';
import { resolveWindow } from '../../../../server/sales/window';
import { enterLocation } from '../../database/handle';
import type { Family } from '../../family';
import { applyBackfill, scanForBackfill } from './costBackfill';
import { valuationOfAllLocations } from './valuation';

const routes = areaRouter();

routes.get('/inventory/valuation', async (req, res, next) => {
  if (req.caller.branch) return next();
  res.json(await valuationOfAllLocations());
});

routes.get('/web/maintenance/cogs-backfill', async (req, res) => {
  res.json(await scanForBackfill(readWindow(req.query)));
});

routes.post('/web/maintenance/cogs-backfill', async (req, res) => {
  const done = await applyBackfill(readWindow(req.body));
  await enterLocation(req.caller.branch);
  res.json(done);
});

function readWindow(asked: unknown) {
  const { from, to } = readFields(asked);
  if ([from, to].some(time => Number.isNaN(Date.parse(String(time))))) throw httpError(400, 'bad_window');
  return resolveWindow({ from, to });
}

export const family: Family = { routes };

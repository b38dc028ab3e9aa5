import { readFields } from '../../../../server/http/body';
import { httpError } from '../../../../server/http/errors';
import { untypedRouter } from '../../../../server/http/router';
import { resolveWindow } from '../../../../server/sales/window';
import { asBranch, enterLocation } from '../../database/handle';
import type { Family } from '../../family';
import { applyBackfill, scanForBackfill } from './costBackfill';
import { valuationOfAllLocations } from './valuation';

const routes = untypedRouter();

routes.get('/inventory/valuation', async (req, res, next) => {
  // The pass decides: a business with one branch is always placed there, and would miss its warehouse.
  if (req.caller.pass.branch_id) return next();
  await enterLocation('');
  res.json(await valuationOfAllLocations());
});

routes.get('/web/maintenance/cogs-backfill', async (req, res) => {
  res.json(await scanForBackfill(readWindow(req.query)));
});

routes.post('/web/maintenance/cogs-backfill', async (req, res) => {
  res.json(await asBranch(req.caller.branch, () => applyBackfill(readWindow(req.body))));
});

function readWindow(asked: unknown) {
  const { from, to } = readFields(asked);
  if ([from, to].some(time => Number.isNaN(Date.parse(String(time))))) throw httpError(400, 'bad_window');
  return resolveWindow({ from, to });
}

export const family: Family = { routes };

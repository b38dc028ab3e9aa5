import type { Request } from 'express';
import { readFields, readText } from '../../../server/http/body';
import { httpError } from '../../../server/http/errors';
import { areaRouter } from '../../../server/http/router';
import { readWholeDelivery } from '../../../server/purchasing/bodies';
import { db, enterLocation } from '../database/handle';
import type { Family } from '../family';
import { notPinned } from '../gate/gate';

// A purchase order is worked on at its destination, wherever the person stands: its stock, expense and cash are there.
const routes = areaRouter();

routes.post('/purchase-orders', async (req, _res, next) => {
  const { id, location_id } = readFields(req.body);
  const destination = (await destinationOf(id)) || readText(location_id) || req.caller.branch;
  if (!destination) throw notPinned();
  const known = await db.get("SELECT 1 FROM branches WHERE id = ? AND kind <> 'transit'", destination);
  if (!known) throw httpError(404, 'الموقع غير موجود.', 'location_not_found');
  await goTo(req, destination);
  next();
});

routes.use('/purchase-orders/:id', async (req, _res, next) => {
  if (req.method !== 'GET') await goTo(req, await destinationOf(req.params.id));
  next();
});

routes.post('/purchase-returns', async (req, _res, next) => {
  await goTo(req, await destinationOf(readFields(req.body).po_id));
  next();
});

async function destinationOf(orderId: unknown): Promise<string> {
  const order = await db.get<{ branch_id: string | null }>(
    'SELECT branch_id FROM purchase_orders WHERE id = ?',
    readText(orderId),
  );
  return order?.branch_id ?? '';
}

async function goTo(req: Request, location: string): Promise<void> {
  if (!location) return;
  if (readWholeDelivery(req.body).payment?.paid_from === 'drawer')
    await requireDrawerAt(location, req.caller.branch);
  await enterLocation(location);
  req.caller.branch = location;
}

/** Else the cash would leave a drawer that nobody took it from, or open a shift in a warehouse. */
async function requireDrawerAt(location: string, standingIn: string): Promise<void> {
  const isBranch = await db.get("SELECT 1 FROM branches WHERE id = ? AND kind = 'store'", location);
  if (isBranch && (standingIn === '' || standingIn === location)) return;
  throw httpError(
    409,
    'A drawer pays only for goods of its own branch. Choose “Outside the drawer”, and record a cash-out at the till.',
    'drawer_elsewhere',
  );
}

export const family: Family = { routes };

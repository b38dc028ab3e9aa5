import { areaRouter } from '../../../server/http/router';
import { db } from '../database/handle';
import type { Family } from '../family';

/** The holding's rows stay readable otherwise: losses and the stock's worth are valued by them. */
const sql = `
  CREATE POLICY without_transit ON inventory AS RESTRICTIVE FOR SELECT
    USING (branch_id <> 'transit' OR current_setting('app.without_transit', true) IS DISTINCT FROM 'on')`;

/** Under all locations these lists have a row for each that holds the item, and goods on the road lie on no shelf. */
const routes = areaRouter().get(
  ['/inventory', '/web/storage-areas/summary', '/web/storage-areas/items'],
  async (req, _res, next) => {
    if (!req.caller.branch) await db.get("SELECT set_config('app.without_transit', 'on', false)");
    next();
  },
);

export const family: Family = { routes, sql };

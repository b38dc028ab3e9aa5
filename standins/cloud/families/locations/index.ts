import { areaRouter } from '../../../../server/http/router';
import { db } from '../../database/handle';
import type { Family } from '../../family';

const routes = areaRouter();

routes.get('/web/branches', async (_req, res) => {
  res.json({ branches: await db.all("SELECT * FROM branches WHERE kind = 'store' ORDER BY created_at, id") });
});

export const family: Family = { routes };

import { readFields } from '../../../../server/http/body';
import { httpError } from '../../../../server/http/errors';
import { areaRouter } from '../../../../server/http/router';
import { oneAtATime } from '../../../../server/oneAtATime';
import type { Family } from '../../family';
import { replayBatch } from './replay';

const MOST_ENVELOPES = 500;

const routes = areaRouter();
const inTurn = oneAtATime();

routes.post('/sync/push', async (req, res) => {
  const { events } = readFields(req.body);
  if (!Array.isArray(events) || events.length > MOST_ENVELOPES)
    throw httpError(400, `events must be a list of at most ${MOST_ENVELOPES}.`);
  const { id, pass } = req.caller;
  const results = await inTurn(`${pass.business_id}/${id}`, () => replayBatch(req, events));
  res.json({ results });
});

export const family: Family = {
  routes,
  sql: `
    CREATE TABLE edited_orders (
      business_id text NOT NULL DEFAULT app_current_business(),
      id text NOT NULL,
      sold_at timestamptz NOT NULL,
      PRIMARY KEY (business_id, id)
    );
    ALTER TABLE edited_orders ENABLE ROW LEVEL SECURITY, FORCE ROW LEVEL SECURITY;
    CREATE POLICY own_rows ON edited_orders USING (business_id = app_current_business())`,
};

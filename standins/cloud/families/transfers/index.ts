import { inTransaction } from '../../../../server/db';
import { readText } from '../../../../server/http/body';
import { untypedRouter } from '../../../../server/http/router';
import type { TransferList, TransferReply } from '../../../../shared/web/transfers';
import { db } from '../../database/handle';
import type { Family } from '../../family';
import { createTransfer, listTransfers, readNewTransfer, transferFor } from './documents';
import { functionsSql } from './functions';
import { openRequests, refillSuggestion } from './needs';
import { tables } from './schema';
import { STEPS, takeStep } from './steps';
import { stockLocations, stockMatrix } from './stock';

const routes = untypedRouter();

routes.get('/web/stock/matrix', async (req, res) => {
  res.json(await stockMatrix(req.caller, req.query.items !== '0'));
});

routes.get('/web/transfers', async (req, res) => {
  const transfers = await listTransfers(req.caller, req.query);
  res.json({ transfers, locations: await stockLocations() } satisfies TransferList);
});

routes.get('/web/transfers/requests/summary', async (req, res) => {
  res.json({ items: await openRequests(req.caller) });
});

routes.get('/web/transfers/suggest', async ({ caller, query }, res) => {
  res.json(await refillSuggestion(caller, readText(query.from_location), readText(query.to_location)));
});

routes.get('/web/transfers/:id', async (req, res) => {
  res.json({ transfer: await transferFor(req.caller, req.params.id) } satisfies TransferReply);
});

routes.post('/web/transfers', async ({ caller, body }, res) => {
  const wanted = readNewTransfer(body);
  const id = await inTransaction(db, () => createTransfer(caller, wanted));
  res.status(201).json({ transfer: await transferFor(caller, id) } satisfies TransferReply);
});

for (const [name, step] of Object.entries(STEPS)) {
  routes.post(`/web/transfers/:id/${name}`, async ({ caller, params, body }, res) => {
    res.json(await inTransaction(db, () => takeStep(caller, params.id, step, body)));
  });
}

export const family: Family = { tables, sql: functionsSql, routes };

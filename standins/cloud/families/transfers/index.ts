import type { Response } from 'express';
import { inTransaction } from '../../../../server/db/contract';
import { readText } from '../../../../server/http/body';
import { areaRouter } from '../../../../server/http/router';
import type { StockMatrixReply } from '../../../../shared/web/stockMatrix';
import type {
  OpenRequestsReply,
  RefillReply,
  TransferList,
  TransferReply,
} from '../../../../shared/web/transfers';
import { db } from '../../database/handle';
import type { Family } from '../../family';
import { createTransfer, listTransfers, readNewTransfer, transferFor } from './documents';
import { functionsSql } from './functions';
import { openRequests, refillSuggestion } from './needs';
import { tables } from './schema';
import { STEPS, takeStep } from './steps';
import { stockLocations, stockMatrix } from './stock';

const routes = areaRouter();

routes.get('/web/stock/matrix', async (req, res: Response<StockMatrixReply>) => {
  res.json(await stockMatrix(req.caller, req.query.items !== '0'));
});

routes.get('/web/transfers', async (req, res: Response<TransferList>) => {
  const transfers = await listTransfers(req.caller, req.query);
  res.json({ transfers, locations: await stockLocations() });
});

routes.get('/web/transfers/requests/summary', async (req, res: Response<OpenRequestsReply>) => {
  res.json({ items: await openRequests(req.caller) });
});

routes.get('/web/transfers/suggest', async ({ caller, query }, res: Response<RefillReply>) => {
  res.json(await refillSuggestion(caller, readText(query.from_location), readText(query.to_location)));
});

routes.get('/web/transfers/:id', async (req, res: Response<TransferReply>) => {
  res.json({ transfer: await transferFor(req.caller, req.params.id) });
});

routes.post('/web/transfers', async ({ caller, body }, res: Response<TransferReply>) => {
  const wanted = readNewTransfer(body);
  const id = await inTransaction(db, tx => createTransfer(tx, caller, wanted));
  res.status(201).json({ transfer: await transferFor(caller, id) });
});

for (const [name, step] of Object.entries(STEPS)) {
  routes.post(
    `/web/transfers/:id/${name}`,
    async ({ caller, params, body }, res: Response<TransferReply>) => {
      res.json(await inTransaction(db, tx => takeStep(tx, caller, params.id, step, body)));
    },
  );
}

export const family: Family = { tables, sql: functionsSql, routes };

import type { Response } from 'express';
import { type ProductImport, readProductImport } from '../../../../server/catalog/import/bodies';
import { importProducts } from '../../../../server/catalog/import/products';
import { inTransaction } from '../../../../server/db';
import { httpError } from '../../../../server/http/errors';
import { inTransactionOnce } from '../../../../server/http/repeats';
import { areaRouter } from '../../../../server/http/router';
import { seedOtherBranches } from '../../../../server/stock/stockSheet';
import type { ProductImportReply } from '../../../../shared/catalog/imports';
import { db } from '../../database/handle';
import { notPinned } from '../../gate/gate';
import { enterSharedStock } from '../ownStock';
import { desktopBranches } from '../sync/desktops';
import { queueEdits } from '../sync/operations';
import { isInOneOfSeveral } from './branchEdits';
import { storePrices } from './cells';

/**
 * A sheet of products, as the form beside it saves: inside one of several stores it sets that store's prices, and what
 * is new is sold by all. Desktops get what has changed.
 */
export const sheetRoutes = areaRouter();

sheetRoutes.post('/import/products', async (req, res: Response<ProductImportReply>) => {
  const request = readProductImport(req.body);
  const { branch } = req.caller;
  const inBranch = await isInOneOfSeveral(req.caller);
  if (!branch) {
    if (movesStock(request)) throw notPinned();
    await enterSharedStock();
  }
  const { summary, newItems, productIds } = await inTransactionOnce(db, req, async tx => {
    const { ownPrices, ...imported } = await importProducts(tx, request, inBranch);
    if (inBranch) await storePrices(tx, branch, ownPrices);
    return imported;
  });
  await inTransaction(db, tx => seedOtherBranches(tx, newItems));
  for (const desktop of await desktopBranches()) await queueEdits(desktop, 'product', productIds);
  res.json(summary);
});

const movesStock = ({ rows, menu, mode }: ProductImport): boolean =>
  !menu && rows.some(({ units, inStock }) => units !== null || (mode === 'reconcile' && inStock !== null));

/** A desktop would not get the materials that such a sheet makes, and would send its own recipes up over these. */
sheetRoutes.post('/import/recipes', async (_req, _res, next) => {
  if ((await desktopBranches()).length === 0) return next();
  throw httpError(
    409,
    'A branch keeps the recipes on its own computer. Import them there, and they come here by themselves.',
    'desktop_branch',
  );
});

import { dbPromise, readSnapshot } from '../db';
import { untypedRouter } from '../http/router';
import { resolveWindow } from '../sales/window';
import { normalizePromotion } from './promotionBody';
import {
  allPromotions,
  createPromotion,
  deletePromotion,
  promotionsForTill,
  promotionUsage,
  replacePromotion,
} from './promotions';

export const promotionRoutes = untypedRouter();

promotionRoutes.get('/promotions', async (_req, res) => {
  res.json(await allPromotions(await dbPromise));
});

promotionRoutes.get('/promotions/active', async (_req, res) => {
  res.json(await promotionsForTill(await dbPromise));
});

promotionRoutes.get('/promotions/usage', async (req, res) => {
  const window = resolveWindow(req.query);
  const promotions = await readSnapshot(db => promotionUsage(db, window));
  res.json({ from: window.fromISO, to: window.toISO, promotions });
});

promotionRoutes.post('/promotions', async (req, res) => {
  const promotion = normalizePromotion(req.body);
  res.status(201).json(await createPromotion(await dbPromise, promotion));
});

promotionRoutes.put('/promotions/:id', async (req, res) => {
  const promotion = normalizePromotion(req.body);
  res.json(await replacePromotion(await dbPromise, req.params.id, promotion));
});

promotionRoutes.delete('/promotions/:id', async (req, res) => {
  await deletePromotion(await dbPromise, req.params.id);
  res.json({ success: true });
});

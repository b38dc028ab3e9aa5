import { dbPromise } from '../db';
import { untypedRouter } from '../http/router';
import { tillDeviceOf } from '../shifts/days';
import { dropHeldCart, heldCart, heldCarts, holdCart, readCartToHold } from './heldSales';

export const heldSaleRoutes = untypedRouter();

heldSaleRoutes.get('/held-sales', async (req, res) => {
  const anyTill = req.query.all === '1';
  res.json(await heldCarts(await dbPromise, anyTill ? '' : tillDeviceOf(req)));
});

heldSaleRoutes.post('/held-sales', async (req, res) => {
  const cart = readCartToHold(req.body);
  res.status(201).json({ success: true, id: await holdCart(await dbPromise, cart, tillDeviceOf(req)) });
});

heldSaleRoutes.get('/held-sales/:id', async (req, res) => {
  res.json(await heldCart(await dbPromise, req.params.id));
});

heldSaleRoutes.delete('/held-sales/:id', async (req, res) => {
  const was_held = await dropHeldCart(await dbPromise, req.params.id);
  res.json({ success: true, was_held });
});

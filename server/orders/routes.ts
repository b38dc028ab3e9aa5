import { untypedRouter } from '../http/router';
import { sendJson } from '../http/sendJson';
import { billRoutes } from './bill/routes';
import { orderChangeRoutes } from './changeRoutes';
import { heldSaleRoutes } from './heldSaleRoutes';
import { orderReadRoutes } from './readRoutes';
import { bookSale } from './sale/book';

export const orderRoutes = untypedRouter();

orderRoutes.post('/orders', async (req, res) => {
  const reply = await bookSale(req);
  sendJson(res, 'duplicate' in reply ? 200 : 201, reply);
});

orderRoutes.use(billRoutes, orderChangeRoutes, orderReadRoutes, heldSaleRoutes);

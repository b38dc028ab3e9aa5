import { areaRouter } from '../http/router';
import { itemRoutes } from './itemRoutes';
import { lossRoutes } from './lossRoutes';
import { prepRoutes } from './preps/routes';
import { stocktakeRoutes } from './stocktake/routes';

/** What is on hand, what it cost and where it went. */
export const stockRoutes = areaRouter();

stockRoutes.use(itemRoutes, lossRoutes, stocktakeRoutes, prepRoutes);

import { areaRouter } from '../http/router';
import { categoryRoutes } from './categoryRoutes';
import { productRoutes } from './productRoutes';

/** What the shop sells, how it is arranged, made and chosen. */
export const catalogRoutes = areaRouter();

catalogRoutes.use(productRoutes, categoryRoutes);

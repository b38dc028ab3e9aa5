import { areaRouter } from '../http/router';
import { categoryRoutes } from './categoryRoutes';
import { importRoutes } from './import/routes';
import { optionRoutes } from './options/routes';
import { productRoutes } from './productRoutes';
import { recipeRoutes } from './recipeRoutes';

/** What the shop sells, how it is arranged, made and chosen. */
export const catalogRoutes = areaRouter();

catalogRoutes.use(productRoutes, categoryRoutes, recipeRoutes, optionRoutes, importRoutes);

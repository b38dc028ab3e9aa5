import { areaRouter } from '../http/router';
import { cashierRoutes } from './cashierRoutes';
import { managerPinRoutes } from './managerPinRoutes';
import { tabletRoutes } from './tabletRoutes';

/** Signing in, the staff and their rights, the manager PIN and paired tablets. */
export const accessRoutes = areaRouter();

accessRoutes.use(managerPinRoutes, cashierRoutes, tabletRoutes);

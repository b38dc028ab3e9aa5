import { areaRouter } from '../http/router';
import { cashierRoutes } from './cashierRoutes';
import { managerPinRoutes } from './managerPinRoutes';

/** Signing in, the staff and their rights, and the manager PIN. */
export const accessRoutes = areaRouter();

accessRoutes.use(managerPinRoutes, cashierRoutes);

import { accessRoutes } from './access/routes';
import { backupRoutes } from './backup/routes';
import { catalogRoutes } from './catalog/routes';
import { customerRoutes } from './customers/routes';
import { areaRouter } from './http/router';
import { moneyRoutes } from './money/routes';
import { orderRoutes } from './orders/routes';
import { settingsRoutes } from './settings/routes';
import { shiftRoutes } from './shifts/routes';
import { stockRoutes } from './stock/routes';
import { tableRoutes } from './tables/routes';

/**
 * Everything under `/api`. Routes match in this order. Sales come first, because they must be quick; the
 * reports' `/inventory/dashboard` comes before the stock's `/inventory/:id`, and the stock's
 * `/products/expiring` before the catalog's `/products/:id`.
 */
export const apiRoutes = areaRouter();

for (const routes of [
  orderRoutes,
  accessRoutes,
  settingsRoutes,
  moneyRoutes,
  shiftRoutes,
  stockRoutes,
  catalogRoutes,
  customerRoutes,
  tableRoutes,
  backupRoutes,
])
  apiRoutes.use(routes);

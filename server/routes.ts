import { accessRoutes } from './access/routes';
import { backupRoutes } from './backup/routes';
import { areaRouter } from './http/router';
import { moneyRoutes } from './money/routes';
import { settingsRoutes } from './settings/routes';
import { shiftRoutes } from './shifts/routes';

/** Everything under `/api`. Routes match in this order. */
export const apiRoutes = areaRouter();

for (const routes of [accessRoutes, settingsRoutes, moneyRoutes, shiftRoutes, backupRoutes])
  apiRoutes.use(routes);

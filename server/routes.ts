import { accessRoutes } from './access/routes';
import { tabletRoutes } from './access/tabletRoutes';
import { backupRoutes } from './backup/routes';
import { catalogRoutes } from './catalog/routes';
import { customerRoutes } from './customers/routes';
import { eInvoiceRoutes } from './einvoice/routes';
import { beforeSettingsChange } from './einvoice/settingsChange';
import { expensesRoutes } from './expenses/routes';
import { guestRoutes } from './guests/routes';
import type { AreaRouter } from './http/router';
import { kitchenRoutes } from './kitchen/routes';
import { kitchenScreenRoutes } from './kitchen/screenRoutes';
import { mealPlanRoutes } from './mealplans/routes';
import { menuRoutes } from './menu/routes';
import { moneyRoutes } from './money/routes';
import { orderRoutes } from './orders/routes';
import { purchasingRoutes } from './purchasing/routes';
import { costRoutes, reportRoutes } from './reports/routes';
import { settingsRoutes } from './settings/routes';
import { shiftRoutes } from './shifts/routes';
import { stockRoutes } from './stock/routes';
import { supplierRoutes } from './suppliers/routes';
import { tableRoutes } from './tables/routes';
import { refuseToHideOpenTables } from './tables/settingsChange';
import { waiterAccessRoutes } from './waiters/accessRoutes';
import { waiterRoutes } from './waiters/routes';

/**
 * What every host serves under `/api`. Routes match in this order. Sales come first, because they must be quick;
 * the reports' `/inventory/dashboard` comes before the stock's `/inventory/:id`, and the stock's
 * `/products/expiring` before the catalog's `/products/:id`.
 */
export const commonRoutes: AreaRouter[] = [
  orderRoutes,
  accessRoutes,
  settingsRoutes(async (tx, settings) => {
    await refuseToHideOpenTables(tx, settings);
    await beforeSettingsChange(tx, settings);
  }),
  moneyRoutes,
  shiftRoutes,
  reportRoutes,
  stockRoutes,
  catalogRoutes,
  customerRoutes,
  supplierRoutes,
  purchasingRoutes,
  tableRoutes,
  kitchenRoutes,
  waiterRoutes,
  eInvoiceRoutes,
];

/** What only a machine in the shop serves, the full desktop or a thin till: it has the file and the network. */
export const machineRoutes: AreaRouter[] = [
  tabletRoutes,
  waiterAccessRoutes,
  kitchenScreenRoutes,
  backupRoutes,
];

/** What a thin till leaves to the cloud; the full desktop and the hosted server serve it. */
export const fullRoutes: AreaRouter[] = [expensesRoutes, costRoutes, mealPlanRoutes, menuRoutes, guestRoutes];

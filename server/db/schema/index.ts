import { accessTables } from './access';
import { backupTables } from './backup';
import { catalogTables } from './catalog';
import { customerTables } from './customers';
import { diningTables } from './diningTables';
import { eInvoiceTables } from './einvoice';
import { expenseTables } from './expenses';
import { kitchenTables } from './kitchen';
import { mealPlanTables } from './mealplans';
import { menuTables } from './menu';
import { moneyTables } from './money';
import { orderTables } from './orders';
import { purchasingTables } from './purchasing';
import { settingsTables } from './settings';
import { shiftTables } from './shifts';
import { stockTables } from './stock';
import { syncTables } from './sync';
import type { Table } from './table';

/**
 * Every table of the shop's file. Times are ISO instants, except where a comment says "SQLite time": those
 * columns are compared in SQL with datetime('now', …) and must be written in the same form.
 */
export const tables: Table[] = [
  ...catalogTables,
  ...stockTables,
  ...orderTables,
  ...shiftTables,
  ...eInvoiceTables,
  ...moneyTables,
  ...customerTables,
  ...purchasingTables,
  ...expenseTables,
  ...mealPlanTables,
  ...diningTables,
  ...kitchenTables,
  ...menuTables,
  ...accessTables,
  ...settingsTables,
  ...backupTables,
  ...syncTables,
];

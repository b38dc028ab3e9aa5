import { catalogTables } from './catalog';
import { channelTables } from './channels';
import { customerTables } from './customers';
import { dineInTables } from './dinein';
import { orderTables } from './orders';
import { settingsTables } from './settings';
import { staffTables } from './staff';
import { stockTables } from './stock';
import { syncTables } from './sync';
import type { Table } from './table';

/** Every table of the shop's file. */
export const tables: Table[] = [
  ...catalogTables,
  ...stockTables,
  ...orderTables,
  ...channelTables,
  ...customerTables,
  ...dineInTables,
  ...staffTables,
  ...settingsTables,
  ...syncTables,
];

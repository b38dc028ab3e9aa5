import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = {
  tables: page(() => import('./admin/TablesManager'), 'TablesManager'),
};

import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  tables: page(() => import('./admin/TablesManager'), 'TablesManager'),
};

import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  printing: page(() => import('./settings/PrintSettings'), 'PrintSettings'),
};

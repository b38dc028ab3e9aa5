import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = {
  printing: page(() => import('./settings/PrintSettings'), 'PrintSettings'),
};

import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  'customer-display': page(() => import('./CustomerDisplaySettings'), 'CustomerDisplaySettings'),
};

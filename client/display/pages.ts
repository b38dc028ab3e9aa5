import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = {
  'customer-display': page(() => import('./CustomerDisplaySettings'), 'CustomerDisplaySettings'),
};

import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  'waiter-access': page(() => import('./WaiterAccessManager'), 'WaiterAccessManager'),
  'kds-access': page(() => import('./KdsAccessManager'), 'KdsAccessManager'),
  'tablet-access': page(() => import('./TabletAccessManager'), 'TabletAccessManager'),
};

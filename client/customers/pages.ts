import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = { customers: page(() => import('./CustomersManager'), 'CustomersManager') };

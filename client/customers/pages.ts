import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = { customers: page(() => import('./CustomersManager'), 'CustomersManager') };

import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  cashiers: page(() => import('./CashiersPage'), 'CashiersPage'),
};

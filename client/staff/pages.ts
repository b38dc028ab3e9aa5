import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = {
  cashiers: page(() => import('./CashiersPage'), 'CashiersPage'),
};

import { type AdminPages, page } from '../app/pages/page';

const costs = page(() => import('./CostsPage'), 'CostsPage');

export const pages: AdminPages = { costs, 'reports/inventory/costs': costs };

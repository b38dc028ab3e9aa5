import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  'digital-menu': page(() => import('./MenuManager'), 'MenuManager'),
};

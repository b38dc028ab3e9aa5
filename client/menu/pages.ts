import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = {
  'digital-menu': page(() => import('./MenuManager'), 'MenuManager'),
};

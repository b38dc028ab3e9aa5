import { type AdminPages, page } from '../app/page';

export const pages: AdminPages = {
  categories: page(() => import('./categories/CategoryManager'), 'CategoryManager'),
};

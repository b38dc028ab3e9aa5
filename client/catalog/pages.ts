import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  products: page(() => import('./products/ProductManager'), 'ProductManager'),
  import: page(() => import('./imports/ProductImport'), 'ProductImport'),
  labels: page(() => import('./labels/LabelPrinting'), 'LabelPrinting'),
  modifiers: page(() => import('./options/ModifiersManager'), 'ModifiersManager'),
  promotions: page(() => import('./promotions/PromotionsManager'), 'PromotionsManager'),
  'sales-channels': page(() => import('./channels/SalesChannelManager'), 'SalesChannelManager'),
  categories: page(() => import('./categories/CategoryManager'), 'CategoryManager'),
};

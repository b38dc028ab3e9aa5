import { type AdminPages, page } from '../app/pages/page';

export const pages: AdminPages = {
  inventory: page(() => import('./items/InventoryManager'), 'InventoryManager'),
  items: page(() => import('./staging/ItemsStaging'), 'ItemsStaging'),
  'low-stock': page(() => import('./LowStockDashboard'), 'LowStockDashboard'),
  expiry: page(() => import('./ExpiryDashboard'), 'ExpiryDashboard'),
  stocktake: page(() => import('./stocktake/StocktakeManager'), 'StocktakeManager'),
  manufacturing: page(() => import('./production/ManufacturingManager'), 'ManufacturingManager'),
  'warehouse/areas': page(() => import('./areas/warehousePages'), 'StorageAreasPage'),
  'warehouse/reorder': page(() => import('./areas/warehousePages'), 'ReorderListPage'),
};

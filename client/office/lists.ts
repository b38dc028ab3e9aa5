import type { CatalogProduct } from '../../shared/catalog/products';
import type { Category } from '../../shared/categories';
import type { ListedStockItem } from '../../shared/stock/items';
import { useList } from './useList';
import { useOncePerItem } from './useOncePerItem';

const CATEGORIES = /^\/api\/(categories|import)/;
const PRODUCTS = /^\/api\/(products|categories|import)/;
const STOCK = /^\/api\/(inventory|products|import|recipes|preps|production|purchase|stock|waste|expenses)/;

export const useCategories = () => useList<Category>('/api/categories', CATEGORIES);

export const useProducts = <Row = CatalogProduct>() => useList<Row>('/api/products', PRODUCTS);

export const useStockItems = () => useOncePerItem(useList<ListedStockItem>('/api/inventory', STOCK));

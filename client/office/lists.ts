import type { CatalogProduct } from '../../shared/catalog/products';
import type { Category } from '../../shared/categories';
import type { ListedStockItem } from '../../shared/stock/items';
import { useAfterWrites } from '../app/reading/useAfterWrites';
import { type Load, useLoad } from '../app/reading/useLoad';
import { useOncePerItem } from './useOncePerItem';

/** A whole list to choose from, read again whenever this page has written to a path that may change it. */
export function useList<Row>(path: string | null, changedBy: RegExp): Load<Row[]> {
  const list = useLoad<Row[]>(path, { as: 'staff' });
  useAfterWrites(changedBy, list.refresh);
  return list;
}

const CATEGORIES = /^\/api\/(categories|import)/;
const PRODUCTS = /^\/api\/(products|categories|import)/;
const STOCK = /^\/api\/(inventory|products|import|recipes|preps|production|purchase|stock|waste|expenses)/;

export const useCategories = () => useList<Category>('/api/categories', CATEGORIES);

export const useProducts = <Row = CatalogProduct>() => useList<Row>('/api/products', PRODUCTS);

export const useStockItems = () => useOncePerItem(useList<ListedStockItem>('/api/inventory', STOCK));

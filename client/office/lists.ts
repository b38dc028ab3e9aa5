import type { Category, ListedProduct, ListedStockItem, ListedSupplier } from '../../shared/catalog/lists';
import { useBusinessType } from '../app/useBusinessType';
import type { Load } from '../app/useLoad';
import { useList } from './useList';
import { useOncePerItem } from './useOncePerItem';

const CATEGORIES = /^\/api\/(categories|import)/;
const PRODUCTS = /^\/api\/(products|categories|import)/;
const STOCK = /^\/api\/(inventory|products|import|recipes|preps|production|purchase|stock|waste|expenses)/;
const SUPPLIERS = /^\/api\/(suppliers|purchase)/;

export const useCategories = () => useList<Category>('/api/categories', CATEGORIES);

export const useProducts = <Row = ListedProduct>() => useList<Row>('/api/products', PRODUCTS);

export const useStockItems = () => useOncePerItem(useList<ListedStockItem>('/api/inventory', STOCK));

const NONE: never[] = [];

/** A shop that keeps no suppliers has none, and does not ask. */
export function useSuppliers<Row = ListedSupplier>(): Load<Row[]> {
  const { features } = useBusinessType();
  const suppliers = useList<Row>(features.suppliers ? '/api/suppliers' : null, SUPPLIERS);
  return features.suppliers ? suppliers : { ...suppliers, data: NONE };
}

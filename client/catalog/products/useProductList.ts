import { useMemo } from 'react';
import type {
  CatalogProduct,
  ProductCounts,
  ProductStockTotals,
  WatchedProduct,
} from '../../../shared/catalog/products';
import { useLoad } from '../../app/reading/useLoad';
import { allOf } from '../../office/Loaded';
import { withQuery } from '../../office/useFilters';
import { usePagedList } from '../../office/usePagedList';

/** The products that match, by the page, and the figures shown around them. */
export function useProductList(search: string, category: string, supermarket: boolean) {
  const list = usePagedList<CatalogProduct>(withQuery('/api/products', { search, category, with_cost: 1 }));
  const counts = useLoad<ProductCounts>('/api/products/counts', { as: 'staff' });
  const marks = useLoad<WatchedProduct[]>('/api/products/low-stock', { as: 'staff' });
  const totals = useLoad<ProductStockTotals>(
    supermarket ? withQuery('/api/products/stock-totals', { search }) : null,
    { as: 'staff', keep: true },
  );
  const figures = allOf({ counts, marks, totals });
  const lowStock = useMemo(
    () => new Map(marks.data?.filter(({ low }) => low).map(({ id, stock }) => [id, stock])),
    [marks.data],
  );
  const reload = () => Promise.all([list.refresh(), figures.refresh()]);
  return { list, counts: counts.data, totals: totals.data, lowStock, figures, reload };
}

import type { StockItem } from '../../../shared/stock/items';
import type { PurchasePack } from '../../../shared/stock/packs';
import { useLoad } from '../../app/reading/useLoad';
import { useFilters, withQuery } from '../../office/useFilters';
import { usePagedList } from '../../office/usePagedList';

const NONE: string[] = [];

export type StockRecordsState = ReturnType<typeof useStockRecords>;

export function useStockRecords() {
  const [filters, setFilters] = useFilters({ search: '', category: '', sort: 'name' });
  const sort = filters.sort === 'name' ? '' : filters.sort;
  const items = usePagedList<StockItem>(withQuery('/api/inventory', { ...filters, sort }));
  const categories = useLoad<string[]>('/api/inventory/categories', { as: 'staff' });
  const packs = useLoad<PurchasePack[]>('/api/inventory/packs', { as: 'staff' });
  const refresh = () => Promise.all([items.refresh(), categories.refresh(), packs.refresh()]);
  return { filters, setFilters, items, categories: categories.data ?? NONE, packs, refresh };
}

export const itemPath = ({ id }: { id: string }) => `/api/inventory/${encodeURIComponent(id)}`;

import { clamp } from '../../../shared/clamp';
import { mapTuple } from '../../../shared/mapTuple';
import { numberOf } from '../../../shared/money/fils';
import { type StockRow, type StockStatus, stockStatus } from '../../../shared/web/storageAreas';
import { matcherOf } from '../../ui/search';

/** An item with the rows of all its locations added up. */
export type MergedItem = {
  id: string;
  name: string;
  unit: string;
  category: string;
  qty: number;
  /** The reorder point. */
  min: number;
  /** The target level. */
  par: number;
  locations: number;
};

const byName = new Intl.Collator('ar').compare;

export function mergeStockRows(rows: StockRow[]): { items: MergedItem[]; branches: number } {
  const items = new Map<string, MergedItem>();
  for (const row of rows) {
    const id = String(row.id);
    const [qty, min, par] = mapTuple([row.quantity, row.min_level, row.par_level], numberOf);
    const item = items.get(id);
    if (item) {
      item.qty += qty;
      item.min = Math.max(item.min, min);
      item.par = Math.max(item.par, par);
      item.locations += 1;
    } else {
      const words = { name: row.name ?? '', unit: row.unit ?? '', category: row.category ?? '' };
      items.set(id, { id, ...words, qty, min, par, locations: 1 });
    }
  }
  return {
    items: [...items.values()].sort((a, b) => byName(a.name, b.name)),
    branches: new Set(rows.map(row => row.branch_id).filter(Boolean)).size,
  };
}

export type StockFilter = { status: StockStatus | 'all'; search: string; hideZeros: boolean };

export const isFiltering = ({ status, search, hideZeros }: StockFilter): boolean =>
  status !== 'all' || search !== '' || hideZeros;

export function filtered(items: MergedItem[], { status, search, hideZeros }: StockFilter): MergedItem[] {
  const matches = matcherOf(search);
  return items.filter(
    item =>
      (status === 'all' || stockStatus(item) === status) &&
      (!hideZeros || item.qty > 0) &&
      matches(`${item.name} ${item.category}`),
  );
}

/** What brings an item that runs short back to its target; 0 when it has enough, or no target. */
export const shortfallOf = (item: MergedItem): number =>
  stockStatus(item) !== 'ok' && item.par > 0 ? Math.max(0, item.par - item.qty) : 0;

export const fillOf = ({ qty, par }: MergedItem): number => clamp(Math.round((qty / par) * 100), 0, 100);

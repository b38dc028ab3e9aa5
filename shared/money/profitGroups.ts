import { EPS, r3 } from './fils';
import type { ProfitLine, ProfitRecord, ProfitShare } from './profit';
import { percentOf } from './profitTotals';

export type ProfitGroupRow = {
  key: string;
  id: string;
  name: string;
  category: string;
  quick: boolean;
  /** Set on the two rows that hold no goods. */
  special?: 'service' | 'unallocated';
  orders: number;
  qty_net: number;
  qty_returned: number;
  net_sales: number;
  cogs: number;
  profit: number;
  unknown_cost: boolean;
  unknown_cost_revenue: number;
  margin_pct: number | null;
  share_pct: number | null;
  avg_price: number | null;
  avg_unit_cost: number | null;
};

type Group = Omit<ProfitGroupRow, 'margin_pct' | 'share_pct' | 'avg_price' | 'avg_unit_cost'>;

type Grouping = {
  by?: 'product' | 'category';
  /** The catalog's answers for a product id. */
  categoryOf?: (productId: string) => string;
  nameOf?: (productId: string) => string;
};

type GroupedRecord = Pick<ProfitRecord, 'profit' | 'service_line' | 'unallocated'> & { lines?: ProfitLine[] };

/** Profit by product or category, best first. The rows add up to the records they come from. */
export function groupProfitLines(records: GroupedRecord[], grouping: Grouping = {}): ProfitGroupRow[] {
  const groups = new Map<string, Group>();
  const service = emptyGroup({ key: '__service__', name: 'Service charge', special: 'service' });
  const rest = emptyGroup({ key: '__unallocated__', name: 'Unallocated difference', special: 'unallocated' });
  let allProfit = 0;
  for (const record of records) {
    allProfit += record.profit;
    addLines(groups, record.lines ?? [], grouping);
    if (Math.abs(record.service_line.net_sales) > EPS) addShare(service, record.service_line);
    const { net_sales, cogs } = record.unallocated;
    if (Math.abs(net_sales) > EPS || Math.abs(cogs) > EPS) addShare(rest, record.unallocated);
  }
  const rows = [...groups.values()]
    .map(group => finish(group, allProfit))
    .sort((a, b) => b.profit - a.profit);
  const specials = [service, rest].map(group => finish(group, allProfit));
  return [...rows, ...specials.filter(row => row.net_sales !== 0 || row.cogs !== 0)];
}

function addLines(
  groups: Map<string, Group>,
  lines: ProfitLine[],
  { by, categoryOf, nameOf }: Grouping,
): void {
  const counted = new Set<Group>();
  for (const line of lines) {
    const category = (line.id && categoryOf?.(line.id)?.trim()) || '—';
    const key = by === 'category' ? `cat:${category}` : line.key;
    let group = groups.get(key);
    if (!group) {
      group =
        by === 'category'
          ? emptyGroup({ key, name: category, category })
          : emptyGroup({
              key,
              id: line.id,
              name: (line.id && nameOf?.(line.id)?.trim()) || line.name,
              category,
              quick: line.quick,
            });
      groups.set(key, group);
    }
    if (!counted.has(group)) group.orders += 1;
    counted.add(group);
    group.qty_net += line.base_qty_net;
    group.qty_returned += line.qty_returned * line.unit_factor;
    group.net_sales += line.net_sales;
    group.cogs += line.cogs;
    group.profit += line.profit;
    if (line.unknown_cost) {
      group.unknown_cost = true;
      group.unknown_cost_revenue += line.net_sales;
    }
  }
}

function addShare(group: Group, share: ProfitShare): void {
  group.orders += 1;
  group.net_sales += share.net_sales;
  group.cogs += share.cogs;
  group.profit += share.profit;
}

function emptyGroup(group: Pick<Group, 'key' | 'name'> & Partial<Group>): Group {
  return {
    id: '',
    category: '',
    quick: false,
    orders: 0,
    qty_net: 0,
    qty_returned: 0,
    net_sales: 0,
    cogs: 0,
    profit: 0,
    unknown_cost: false,
    unknown_cost_revenue: 0,
    ...group,
  };
}

function finish(group: Group, allProfit: number): ProfitGroupRow {
  const { qty_net, net_sales, cogs, profit } = group;
  const perUnit = (amount: number) => (qty_net > EPS ? r3(amount / qty_net) : null);
  return {
    ...group,
    qty_net: r3(qty_net),
    qty_returned: r3(group.qty_returned),
    net_sales: r3(net_sales),
    cogs: r3(cogs),
    profit: r3(profit),
    unknown_cost_revenue: r3(group.unknown_cost_revenue),
    margin_pct: percentOf(profit, net_sales),
    share_pct: Math.abs(allProfit) > EPS ? (profit / allProfit) * 100 : null,
    avg_price: perUnit(net_sales),
    avg_unit_cost: perUnit(cogs),
  };
}

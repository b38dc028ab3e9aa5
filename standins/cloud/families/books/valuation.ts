import type { ValuationRow } from '../../../../server/stock/itemQueries';
import { hasUnknownCost, reportOf, worthOf } from '../../../../server/stock/valuation';
import { groupedBy } from '../../../../shared/groupedBy';
import { sumOf } from '../../../../shared/money/fils';
import type { ValuationReport } from '../../../../shared/reports/stock';
import { db } from '../../database/handle';

type Held = ValuationRow & { branch_id: string };

/** One row an item, worth what all locations hold of it, each at its own cost. Goods on the road count too. */
export async function valuationOfAllLocations(): Promise<ValuationReport> {
  const rows = await db.all<Held>(
    'SELECT id, name, unit, category, quantity, avg_cost, branch_id FROM inventory',
  );
  const places = groupedBy(rows, ({ id }) => id);
  const locations = await db.all<{ id: string; name: string }>(
    `SELECT id, name FROM branches b
      WHERE kind <> 'transit' OR EXISTS (SELECT 1 FROM inventory WHERE branch_id = b.id AND quantity <> 0)
      ORDER BY created_at, id`,
  );
  const items = [...places.values()].map(held => {
    const { branch_id: _, ...item } = held[0]!;
    const quantity = sumOf(held.map(row => row.quantity));
    const value = sumOf(held.map(worthOf));
    return {
      ...item,
      quantity,
      value,
      avg_cost: quantity > 0 ? value / quantity : Math.max(...held.map(row => row.avg_cost)),
      unknown_cost: held.some(hasUnknownCost),
      negative: quantity < 0,
      by_location: Object.fromEntries(held.map(({ branch_id, quantity }) => [branch_id, { quantity }])),
    };
  });
  return { ...reportOf(items), scope: { all_locations: true }, locations };
}

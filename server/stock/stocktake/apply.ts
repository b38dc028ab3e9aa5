import { nowIso } from '../../clock';
import type { Driver, Transaction } from '../../db';
import { allByIds, updateNumericById } from '../../db/bulk';
import { updateRow } from '../../db/row';
import type { InventoryRow, StocktakeLineRow } from '../../db/rows';
import { writeAdjustmentAudits } from '../adjustments';
import { lockStock } from '../avgCost';
import { openSession } from './sessions';

type CountedLine = StocktakeLineRow & { counted_qty: number };

/** Sets every counted item to its count and writes down each difference; what nobody counted stays. */
export async function applyStocktake(tx: Transaction, id: string, cashierName: string) {
  await lockStock(tx);
  const session = await openSession(tx, id);
  const lines = await countedLines(tx, id);
  const live = await liveQuantities(tx, lines);
  const appliedAt = nowIso();

  // Against what is on hand now: what was sold since the count was opened is no difference.
  const balance = new Map(live);
  const adjustments = lines.flatMap(({ inventory_id, product_id, name, counted_qty }) => {
    const delta = counted_qty - (balance.get(inventory_id) ?? 0);
    if (Math.abs(delta) <= 1e-9) return [];
    balance.set(inventory_id, counted_qty);
    return [{ inventoryId: inventory_id, productId: product_id, name, delta }];
  });

  await updateNumericById(
    tx,
    'inventory',
    'quantity = MAX(0.0, quantity + {CASE}), lastUpdated = ?',
    [...balance].map(([itemId, quantity]) => [itemId, quantity - (live.get(itemId) ?? 0)] as const),
    { setParams: [appliedAt] },
  );
  await writeAdjustmentAudits(
    tx,
    adjustments.map(adjustment => ({
      ...adjustment,
      reason: 'stocktake',
      note: `Stocktake ${id}`,
      createdBy: cashierName || session.created_by,
    })),
  );
  await updateRow(tx, 'stocktake_sessions', id, { status: 'applied', applied_at: appliedAt });
  return { adjusted: adjustments.length, counted: lines.length };
}

/** In the order of the sheet: where two lines count one item, the last count is the truth. */
async function countedLines(db: Driver, id: string): Promise<CountedLine[]> {
  const lines = await db.all<CountedLine>(
    'SELECT * FROM stocktake_lines WHERE session_id = ? AND counted_qty IS NOT NULL',
    id,
  );
  const position = new Intl.Collator('en', { numeric: true });
  return lines.sort((a, b) => position.compare(a.id, b.id));
}

async function liveQuantities(db: Driver, lines: CountedLine[]): Promise<Map<string, number>> {
  const items = await allByIds<Pick<InventoryRow, 'id' | 'quantity'>>(
    db,
    lines.map(line => line.inventory_id),
    ids => `SELECT id, quantity FROM inventory WHERE id IN (${ids})`,
  );
  return new Map(items.map(({ id, quantity }) => [id, quantity]));
}

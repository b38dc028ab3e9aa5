import { numberOf } from '../../../shared/money/fils';
import { nowIso } from '../../clock';
import type { Driver, Transaction } from '../../db/contract';
import type { InventoryRow, ProductionRunRow } from '../../db/rows';
import { httpError } from '../../http/errors';
import { lockStock } from '../avgCost';
import { consumedLines, runOutputs } from './runs';
import { mustUpdateStock, updateStock } from './stockRow';

/** Takes a mistaken run back: the ingredients return, and the outputs leave with the cost that they brought. */
export async function reverseRun(tx: Transaction, id: string): Promise<void> {
  await lockStock(tx);
  const run = await tx.get<ProductionRunRow>('SELECT * FROM production_runs WHERE id = ?', id);
  if (!run) throw httpError(404, 'Production run not found.');
  const consumed = consumedLines(run);
  const stocked = runOutputs(run).filter(({ type, inventory_id }) => type !== 'waste' && inventory_id);
  for (const line of [...consumed, ...stocked]) await refuseNewUnit(tx, line);

  // Taking them out did not change what they cost, so neither does returning them.
  for (const { inventory_id, quantity } of consumed) {
    await updateStock(
      tx,
      'UPDATE inventory SET quantity = quantity + ?, lastUpdated = ? WHERE id = ?',
      [numberOf(quantity), nowIso(), inventory_id],
      inventory_id,
    );
  }
  for (const { type, inventory_id, name, actual_qty, unit_cost } of stocked) {
    const [quantity, unitCost] =
      type === 'primary' ? [run.output_qty, run.unit_cost] : [actual_qty, unit_cost];
    if (quantity > 0) await removeOutput(tx, { id: inventory_id!, name }, quantity, numberOf(unitCost));
  }
  await tx.run('DELETE FROM production_runs WHERE id = ?', id);
}

type Counted = { inventory_id: string | null; name: string; unit: string };

/** Grams put back into what is kept in kilograms by now would be an error that nobody sees. */
async function refuseNewUnit(db: Driver, { inventory_id, name, unit }: Counted): Promise<void> {
  if (!unit) return;
  const item = await db.get<Pick<InventoryRow, 'unit'>>(
    'SELECT unit FROM inventory WHERE id = ?',
    inventory_id,
  );
  if (!item || item.unit === unit) return;
  throw httpError(
    409,
    `The unit of «${name || inventory_id}» changed since this run — adjust the stock manually instead.`,
  );
}

async function removeOutput(
  tx: Transaction,
  { id, name }: { id: string; name: string },
  quantity: number,
  unitCost: number,
): Promise<void> {
  const item = await tx.get<Pick<InventoryRow, 'quantity' | 'avg_cost'>>(
    'SELECT quantity, avg_cost FROM inventory WHERE id = ?',
    id,
  );
  if (!item) return;
  await mustUpdateStock(
    tx,
    'UPDATE inventory SET quantity = quantity - ?, avg_cost = ?, lastUpdated = ? WHERE id = ?',
    [quantity, avgCostBefore(item, quantity, unitCost), nowIso(), id],
    id,
    name,
  );
}

/** The average without the units that came in at `unitCost`. */
function avgCostBefore(
  item: Pick<InventoryRow, 'quantity' | 'avg_cost'>,
  quantity: number,
  unitCost: number,
): number {
  const left = item.quantity - quantity;
  // An item with nothing left takes the price of its next delivery anyway.
  if (!(unitCost > 0) || left <= 1e-6) return item.avg_cost;
  return Math.max(0, item.quantity * item.avg_cost - quantity * unitCost) / left;
}

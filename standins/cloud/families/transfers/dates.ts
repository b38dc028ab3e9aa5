import type { Transaction } from '../../../../server/db/contract';
import type { ProductBatchRow } from '../../../../server/db/rows';
import { genRowId } from '../../../../server/ids';
import { expiringBatches, openBatch } from '../../../../server/stock/batches';
import { onlyMaterial, unitsOf } from '../../../../server/stock/ownStock';
import { parseJsonArray } from '../../../../shared/json';
import { HALF_FILS } from '../../../../shared/money/fils';
import type { StockTransfer } from '../../../../shared/web/transfers';
import { asBranch, lockBusiness } from '../../database/handle';

/** Each location lists only its own batches, so a transfer takes the expiry dates of its goods along. */
type Dated = Pick<ProductBatchRow, 'product_id' | 'expiry_date' | 'note' | 'quantity'>;

const keepDates = (tx: Transaction, { id }: StockTransfer, dates: Dated[]) =>
  tx.run('UPDATE stock_transfers SET dates = ? WHERE id = ?', JSON.stringify(dates), id);

/** Ships the goods and notes their dates. As in a sale, the oldest go first. */
export async function shipWithDates<Verdict>(
  tx: Transaction,
  transfer: StockTransfer,
  ship: () => Promise<Verdict>,
): Promise<Verdict> {
  // Two shipments at once would both note the same dates.
  await lockBusiness(tx, 'transfers');
  const batches = () => asBranch(transfer.from_location_id, () => expiringBatches(tx, null));
  const before = await batches();
  const verdict = await ship();
  const left = new Map((await batches()).map(batch => [batch.id, batch.left]));
  const sent = before.map(({ id, product_id, expiry_date, note, ...batch }) => {
    return { product_id, expiry_date, note: note ?? '', quantity: batch.left - left.get(id)! };
  });
  await keepDates(
    tx,
    transfer,
    sent.filter(({ quantity }) => quantity > HALF_FILS),
  );
  return verdict;
}

/** Opens a batch at the destination for each date whose goods have arrived. */
export async function openArrived(tx: Transaction, transfer: StockTransfer): Promise<void> {
  const stored = await tx.get<{ dates: string }>(
    'SELECT dates FROM stock_transfers WHERE id = ?',
    transfer.id,
  );
  const dates = parseJsonArray<Dated>(stored?.dates);
  if (dates.length === 0) return;
  const arrived = await tx.all<{ id: string; inventory_id: string }>(
    'SELECT id, inventory_id FROM stock_transfer_lines WHERE transfer_id = ? AND qty_received > 0',
    transfer.id,
  );
  const lineOf = new Map(arrived.map(line => [line.inventory_id, line.id]));
  const travelling: Dated[] = [];
  await asBranch(transfer.to_location_id, async () => {
    for (const date of dates) {
      const link = await onlyMaterial(tx, date.product_id);
      const line = link && lineOf.get(link.inventory_id);
      if (!line) {
        travelling.push(date);
        continue;
      }
      // `stock_arrivals` names the line. A closed batch of that id tells the expiry list that these goods have a date.
      const closed = [line, date.product_id, 0];
      await tx.run('INSERT OR IGNORE INTO product_batches (id, product_id, active) VALUES (?, ?, ?)', closed);
      const quantity = unitsOf(date.quantity, link);
      await openBatch(tx, { ...date, id: genRowId(), quantity }, link.inventory_id);
    }
  });
  await keepDates(tx, transfer, travelling);
}

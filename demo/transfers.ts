import { inTransaction, type Transaction } from '../server/db/contract';
import type { Business } from '../standins/cloud/businesses';
import { db } from '../standins/cloud/database/handle';
import { createTransfer, readNewTransfer, transferFor } from '../standins/cloud/families/transfers/documents';
import { STEPS, takeStep } from '../standins/cloud/families/transfers/steps';
import type { Caller } from '../standins/cloud/gate/caller';

/** Fills the warehouse from the first branch, and leaves a transfer in each state worth seeing. */
export async function writeTransfers({ id, branches: [first, second], warehouses: [warehouse] }: Business) {
  if (await db.get('SELECT id FROM stock_transfers LIMIT 1')) return;
  const pass = { kind: 'member', business_id: id, branch_id: '', id: '' };
  const owner: Caller = { role: 'owner', id: '', name: `owner@${id}.test`, branch: first!, pass };
  const items = await db.all<{ id: string; quantity: number }>(
    'SELECT id, quantity FROM inventory WHERE quantity >= 10 ORDER BY quantity * avg_cost DESC LIMIT 4',
  );
  const share = (part: number) =>
    items.map(item => ({ inventory_id: item.id, qty: Math.ceil(item.quantity * part) }));
  const write = (tx: Transaction, part: number, fields: object) =>
    createTransfer(
      tx,
      owner,
      readNewTransfer({ from_location_id: warehouse, to_location_id: second, lines: share(part), ...fields }),
    );
  const step = (tx: Transaction, transfer: string, name: string, body = {}) =>
    takeStep(tx, owner, transfer, STEPS[name]!, body);

  await inTransaction(db, async tx => {
    await step(
      tx,
      await write(tx, 0.5, { from_location_id: first, to_location_id: warehouse, mode: 'direct' }),
      'ship',
    );

    const short = await write(tx, 0.15, { note: 'مع سيارة الصباح' });
    await step(tx, short, 'ship');
    const lines = (await transferFor(owner, short)).lines.map((line, at) => ({
      line_id: line.id,
      qty_received: line.qty_requested - (at === 0 ? 1 : 0),
    }));
    await step(tx, short, 'receive', { lines });
    await step(tx, short, 'close');

    await step(tx, await write(tx, 0.1, {}), 'ship');
    await write(tx, 0.3, { request: true, note: 'لنهاية الأسبوع' });
  });
}

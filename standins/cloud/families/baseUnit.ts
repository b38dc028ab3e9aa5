import { httpError } from '../../../server/http/errors';
import { inTransactionOnce } from '../../../server/http/repeats';
import { areaRouter } from '../../../server/http/router';
import { lockStock } from '../../../server/stock/avgCost';
import { changeBaseUnit, convertStockOnHand, readUnitChange } from '../../../server/stock/baseUnit';
import { isOpenTransfer } from '../../../shared/web/transfers';
import { asBranch, db } from '../database/handle';
import type { Family } from '../family';
import { notPinned } from '../gate/gate';
import { desktopBranches } from './sync/desktops';

const routes = areaRouter();

/** All locations share an item's unit and recipes, so what each of them holds is converted with them. */
routes.post('/inventory/:id/change-base-unit', async (req, res) => {
  const change = readUnitChange(req.body);
  const { id } = req.params;
  const { branch } = req.caller;
  if (!branch) throw notPinned();
  const item = await inTransactionOnce(db, req, async () => {
    // Every transfer takes this lock first, too: none ships meanwhile, and two changes never wait for each other.
    await asBranch('transit', () => lockStock(db));
    await refuseOpenTransfers(id);
    for (const other of await locationsHolding(id)) {
      if (other !== branch) await asBranch(other, () => convertStockOnHand(db, id, change));
    }
    return changeBaseUnit(db, id, change);
  });
  res.json({ success: true, item });
});

async function refuseOpenTransfers(id: string): Promise<void> {
  const transfers = await db.all<{ status: string }>(
    `SELECT DISTINCT t.status
       FROM stock_transfer_lines AS line JOIN stock_transfers AS t ON t.id = line.transfer_id
      WHERE line.inventory_id = ?`,
    id,
  );
  if (transfers.some(({ status }) => isOpenTransfer(status))) {
    throw httpError(409, 'Finish or cancel the open transfers of this item first.');
  }
}

/** A desktop would go on counting in the old unit, so an item that one holds is refused. */
async function locationsHolding(id: string): Promise<string[]> {
  const rows = await asBranch('', () =>
    db.all<{ branch_id: string }>('SELECT branch_id FROM inventory WHERE id = ? ORDER BY branch_id', id),
  );
  const locations = rows.map(({ branch_id }) => branch_id);
  if ((await desktopBranches()).some(desktop => locations.includes(desktop))) {
    throw httpError(
      409,
      'A branch keeps this item on its own computer, so its unit cannot be changed here.',
      'desktop_branch',
    );
  }
  return locations;
}

export const family: Family = { routes };

import type { PurchaseOrderLine } from '../../shared/purchasing/orders';
import type { Transaction } from '../db/contract';
import { updateRow } from '../db/row';
import type { PurchaseOrderLineRow } from '../db/rows';
import { type AvgCosts, isSameCost } from '../stock/avgCost';
import type { StockArrival } from '../stock/items';

type KeptCosts = Pick<PurchaseOrderLineRow, 'avg_cost_before' | 'avg_cost_after'>;

/** The lines of an order that name the same goods and have received some. */
const SAME_GOODS = 'po_id = ? AND inventory_id = ? AND product_id = ? AND received_qty > 0';

/**
 * Writes down how much of a line has come, where a product's goods went, and what that did to the average cost. All
 * deliveries of the same goods with one order are one arrival, as long as nothing else comes in between.
 */
export async function noteArrival(
  tx: Transaction,
  line: PurchaseOrderLine,
  received_qty: number,
  arrival?: StockArrival,
): Promise<void> {
  const goods = [line.po_id, line.inventory_id, line.product_id];
  const earlier =
    arrival &&
    (await tx.get<KeptCosts>(
      `SELECT avg_cost_before, avg_cost_after FROM purchase_order_lines WHERE ${SAME_GOODS} LIMIT 1`,
      goods,
    ));
  await updateRow(tx, 'purchase_order_lines', line.id, {
    received_qty,
    ...(arrival &&
      !line.inventory_id && { stocked_in: arrival.inventory_id, item_factor: arrival.item_factor }),
  });
  if (!arrival) return;
  const { avg_cost_before, avg_cost_after } = earlier ? together(earlier, arrival) : arrival;
  await tx.run(
    `UPDATE purchase_order_lines SET avg_cost_before = ?, avg_cost_after = ? WHERE ${SAME_GOODS}`,
    avg_cost_before,
    avg_cost_after,
    ...goods,
  );
}

/** An `avg_cost_after` that stays behind tells a void that other goods have come in. */
function together(earlier: KeptCosts, { avg_cost_before, avg_cost_after }: AvgCosts): KeptCosts {
  const isUnbroken = earlier.avg_cost_after !== null && isSameCost(earlier.avg_cost_after, avg_cost_before);
  return isUnbroken ? { ...earlier, avg_cost_after } : earlier;
}

import type { FloorTable } from '../../../shared/tables';
import { api } from '../../app/api';
import type { ActiveTable } from '../cart/activeTable';
import type { CartActions } from '../cart/cart';
import { ANSWER_WITHIN, fetchBill } from './billRequests';

export const fetchFloor = () => api.get<FloorTable[]>('/api/tables', { fresh: true, within: ANSWER_WITHIN });

/**
 * Another device has opened the table's bill, or a round in doubt has: what is in the cart becomes its next round.
 * Answers whether there is such a bill.
 */
export async function joinOpenBill(cart: CartActions): Promise<boolean> {
  const { activeTable: table } = cart.freeze();
  if (!table || table.orderId) return false;
  const floor = await fetchFloor();
  const opened = floor.ok ? floor.data.find(({ id }) => id === table.tableId) : undefined;
  return goToBillOn(opened, table, cart);
}

/** The cart goes `from` its table on to the bill of another place, unless the cashier has gone elsewhere meanwhile. */
export async function goToBillOn(
  place: FloorTable | undefined,
  from: ActiveTable,
  { freeze, setActiveTable }: CartActions,
): Promise<boolean> {
  const bill = place?.order ? await fetchBill(place.order.id) : undefined;
  const { activeTable, roundLocked } = freeze();
  if (!bill?.ok || activeTable !== from || roundLocked) return false;
  setActiveTable(from, bill.data);
  return true;
}

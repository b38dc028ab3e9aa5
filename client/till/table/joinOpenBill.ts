import type { FloorTable } from '../../../shared/tables';
import { api } from '../../app/api';
import type { CartActions } from '../cart/cart';
import { ANSWER_WITHIN, fetchBill } from './billRequests';

/**
 * Another device has opened the table's bill, or a round of which nobody heard has: what is in the cart becomes its next
 * round. Answers whether there is such a bill.
 */
export async function joinOpenBill({ freeze, setActiveTable }: CartActions): Promise<boolean> {
  const { activeTable: table } = freeze();
  if (!table || table.orderId) return false;
  const floor = await api.get<FloorTable[]>('/api/tables', { fresh: true, within: ANSWER_WITHIN });
  const order = floor.ok ? floor.data.find(({ id }) => id === table.tableId)?.order : undefined;
  const bill = order ? await fetchBill(order.id) : undefined;
  const { activeTable: now, roundLocked } = freeze();
  if (!bill?.ok || now !== table || roundLocked) return false;
  setActiveTable(table, bill.data);
  return true;
}

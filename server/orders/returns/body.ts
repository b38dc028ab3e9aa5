import { r3 } from '../../../shared/money/fils';
import { isBuiltinMethod } from '../../../shared/money/paymentMethods';
import { QUANTITY_TOLERANCE, type QuantityByLine } from '../../../shared/money/refunds';
import type { OrderLine } from '../../../shared/orders/lines';
import type { ReturnRequest } from '../../../shared/orders/returns';
import { readFields, readList, readNumber, readWords } from '../../http/body';
import { forCallers, httpError } from '../../http/errors';
import { type Person, personOf } from '../../shifts/people';
import { type Expected, readExpected } from '../asShown';

export type ReturnBody = {
  /** As sent: what they mean depends on the order's lines. */
  items: unknown[];
  /** What the guest gets it back by, unless the sale itself says. */
  method: string;
  reason: string;
  cashier: Person;
  expected: Expected;
  /** As the caller said it, for the cloud. */
  methodAsSent: unknown;
};

export function readReturn(body: unknown): ReturnBody {
  const fields = readFields<ReturnRequest>(body);
  const items = readList(fields.items);
  if (items.length === 0) throw httpError(400, 'Select at least one item to return.');
  return {
    items,
    method: isBuiltinMethod(fields.method) ? fields.method : 'Cash',
    reason: readWords(fields.reason, 200),
    cashier: personOf(fields.cashier_id, fields.cashier_name),
    expected: readExpected(fields),
    methodAsSent: fields.method,
  };
}

/** How much of each line comes back; a line that is named twice counts with its sum. */
export function chosenQuantities(
  items: unknown[],
  lines: OrderLine[],
  returned: QuantityByLine,
): Map<number, number> {
  const chosen = new Map<number, number>();
  for (const item of items) {
    const fields = readFields<ReturnRequest['items'][number]>(item);
    const index = readNumber(fields.index);
    const quantity = readNumber(fields.quantity);
    if (!Number.isInteger(index) || !lines[index]) {
      throw httpError(400, forCallers('Invalid item reference in the return.'));
    }
    if (!(quantity > 0)) throw httpError(400, 'Each returned item needs a positive quantity.');
    chosen.set(index, (chosen.get(index) ?? 0) + quantity);
  }
  for (const [index, quantity] of chosen) {
    const line = lines[index]!;
    const left = line.quantity - (returned[index] ?? 0);
    if (quantity > left + QUANTITY_TOLERANCE) {
      throw httpError(400, `"${line.name ?? ''}" has only ${r3(left)} left to return.`);
    }
  }
  return chosen;
}

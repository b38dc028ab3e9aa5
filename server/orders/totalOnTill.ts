import type { Request } from 'express';
import type { Envelopes } from '../../shared/envelopes';
import { readFields, readOptionalNumber } from '../http/body';
import { isAcceptedReplay } from '../shifts/scope';

/**
 * What a till made of a bill, where the cloud repeats the change: by now the cloud's settings may be others. Null
 * for every other request, and for a till that does not say.
 */
export function totalOnTill(
  req: Request,
  field: 'bill_total' | 'to_bill_total' = 'bill_total',
): number | null {
  const total = isAcceptedReplay(req)
    ? readOptionalNumber(readFields<Envelopes['line_move']>(req.body)[field])
    : null;
  return total !== null && total >= 0 ? total : null;
}

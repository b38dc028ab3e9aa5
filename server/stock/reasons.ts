import { LOSS_REASONS } from '../../shared/stock/reasons';
import { placeholders } from '../db/bulk';

/** The condition that a column names a loss, with what is bound in it. */
export function lossReasonFilter(column = 'reason'): { sql: string; params: string[] } {
  return { sql: `${column} IN (${placeholders(LOSS_REASONS.length)})`, params: [...LOSS_REASONS] };
}

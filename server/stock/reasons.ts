import { LOSS_REASONS } from '../../shared/stock/reasons';

/** The condition that a column names a loss, with what is bound in it. */
export function lossReasonFilter(column = 'reason'): { sql: string; params: string[] } {
  return { sql: `${column} IN (${LOSS_REASONS.map(() => '?').join(', ')})`, params: [...LOSS_REASONS] };
}

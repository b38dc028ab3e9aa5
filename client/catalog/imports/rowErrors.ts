import type { RowError } from '../../../shared/catalog/imports';
import type { SheetRow } from '../../office/readSheet';

/** The errors of rows that were not sent and the server's of those that were, all under the sheet's numbers. */
export function rowErrors<Field extends string>(
  rows: SheetRow<Field>[],
  sent: SheetRow<Field>[],
  refused: RowError[],
): RowError[] {
  const unread = rows.flatMap(({ row, error }) => (error ? { row, reason: error } : []));
  return [...unread, ...refused.map(({ row, reason }) => ({ row: sent[row - 1]?.row ?? row, reason }))].sort(
    (a, b) => a.row - b.row,
  );
}

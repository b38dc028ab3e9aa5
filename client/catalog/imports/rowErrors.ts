import type { RowError } from '../../../shared/catalog/imports';
import type { SheetRow } from '../../office/readSheet';

export type NamedError = RowError & { name: string };

/** The errors of rows that were not sent and the server's of those that were, all under the sheet's numbers. */
export function rowErrors<Field extends string>(
  rows: SheetRow<Field>[],
  sent: SheetRow<Field>[],
  refused: RowError[],
  named: NoInfer<Field>,
): NamedError[] {
  const unread = rows.flatMap(row => (row.error ? [{ row, reason: row.error }] : []));
  const told = refused.flatMap(({ row, reason }) => {
    const refusedRow = sent[row - 1];
    return refusedRow ? [{ row: refusedRow, reason }] : [];
  });
  return [...unread, ...told]
    .map(({ row: { row, cells }, reason }) => ({ row, name: cells[named], reason }))
    .sort((a, b) => a.row - b.row);
}

import type { Period } from '../../../shared/reports/figures';
import { ExportButton } from '../../office/ExportButton';
import { workbookFile } from '../../office/excel';
import { datedName, excelRowsOf, type SheetRow } from '../frame/sheet';

export const SheetButton = ({
  name,
  period,
  rows,
}: {
  name: string;
  period: Period;
  /** Nothing when they could not be read, which is told. */
  rows: () => SheetRow[] | Promise<SheetRow[] | undefined>;
}) => (
  <span data-print-hide>
    <ExportButton
      fileName={workbookFile(datedName(name, period))}
      sheetName={name}
      rows={async () => {
        const all = await rows();
        return all && excelRowsOf(all);
      }}
    />
  </span>
);

import { ExportButton } from '../../office/ExportButton';
import { datedName, excelRowsOf, type SheetRow } from '../frame/sheet';

export const SheetButton = ({
  name,
  rows,
}: {
  name: string;
  /** Nothing when they could not be read, which is told. */
  rows: () => SheetRow[] | Promise<SheetRow[] | undefined>;
}) => (
  <span data-print-hide>
    <ExportButton
      fileName={`${datedName(name)}.xlsx`}
      sheetName={name}
      rows={async () => {
        const all = await rows();
        return all && excelRowsOf(all);
      }}
    />
  </span>
);

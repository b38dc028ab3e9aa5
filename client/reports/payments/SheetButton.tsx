import { ExportButton } from '../../office/ExportButton';
import { datedName, excelRowsOf, type SheetRow } from '../frame/sheet';

export const SheetButton = ({ name, rows }: { name: string; rows: () => SheetRow[] }) => (
  <span data-print-hide>
    <ExportButton fileName={`${datedName(name)}.xlsx`} sheetName={name} rows={() => excelRowsOf(rows())} />
  </span>
);

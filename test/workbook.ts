import { read, utils } from '@e965/xlsx';

/** The rows of each sheet by its name, under their titles; dates as a person sees them. */
export function rowsInWorkbook(file: Uint8Array): Record<string, Record<string, unknown>[]> {
  const { Sheets } = read(file, { cellNF: true });
  for (const sheet of Object.values(Sheets)) {
    for (const cell of Object.values(sheet)) {
      if (/y/.test(cell.z ?? '')) Object.assign(cell, { t: 's', v: cell.w, z: undefined });
    }
  }
  return Object.fromEntries(
    Object.entries(Sheets).map(([name, sheet]) => [name, utils.sheet_to_json(sheet)]),
  );
}

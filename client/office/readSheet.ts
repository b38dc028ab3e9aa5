import type { CellObject, Range } from '@e965/xlsx';
import { translate } from '../i18n/language';
import { readNumber } from '../ui/typed';

type Titles<Field extends string> = Record<Field, readonly string[]>;

export type SheetShape<Field extends string> = {
  /**
   * The column titles that fill each field, in lower case. Of two such columns the later one wins. Where a title
   * means one thing or another by those beside it, a function of them all.
   */
  titles: Titles<Field> | ((heading: string[]) => Titles<Field>);
  /** Fields that must be a number or empty. */
  numbers?: readonly NoInfer<Field>[];
};

export type SheetRow<Field extends string> = {
  /** From 1, among the rows that hold anything. */
  row: number;
  /** Trimmed texts; a number as `Number` reads it, whatever the sheet displays. */
  cells: Record<Field, string>;
  /** Why the row cannot be taken. */
  error?: string;
};

/** `merged`: it belongs to a cell that begins in a row above. */
type Cell = (CellObject & { merged?: true }) | undefined;

export const SHEET_FILES = '.xlsx,.xls,.csv';

/** The rows of a workbook's first sheet, or of a CSV file. Rejects when the file is neither. */
export async function readSheet<Field extends string>(
  bytes: ArrayBuffer,
  { titles: asked, numbers = [] }: SheetShape<Field>,
): Promise<SheetRow<Field>[]> {
  const [first = [], ...lines] = await cellsOf(new Uint8Array(bytes));
  const names = Array.from(first, textOf);
  const heading = names.map(name => name.toLowerCase());
  const titles = typeof asked === 'function' ? asked(heading) : asked;
  const columns = (Object.keys(titles) as Field[]).map(field => ({
    field,
    at: heading.findLastIndex(title => titles[field].includes(title)),
  }));

  const rows: SheetRow<Field>[] = [];
  for (const line of lines) {
    const row: SheetRow<Field> = { row: rows.length + 1, cells: {} as Record<Field, string> };
    for (const { field, at } of columns) {
      // A category that is merged over its goods is that of each; a quantity would be counted again for each.
      const cell = line?.[at]?.merged && numbers.includes(field) ? undefined : line?.[at];
      const text = textOf(cell);
      const number = numbers.includes(field) ? numberIn(cell) : null;
      row.cells[field] = number === null || Number.isNaN(number) ? text : String(number);
      if (Number.isNaN(number)) {
        row.error ??= translate('"{value}" under "{column}" is not a number.', {
          value: text,
          column: names[at] ?? '',
        });
      }
    }
    if (columns.some(({ at }) => !line?.[at]?.merged && textOf(line?.[at]))) rows.push(row);
  }
  return rows;
}

/** A few kilobytes can hold gigabytes of zeros, which the reader would unpack into the page's memory. */
const MOST_UNPACKED = 200 * 1024 * 1024;

export class TooLargeWorkbook extends Error {}

/** The compressed parts of an .xlsx file, by the list of contents at its end. */
function packedParts(bytes: Uint8Array<ArrayBuffer>): Blob[] {
  const file = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const [short, long] = [(at: number) => file.getUint16(at, true), (at: number) => file.getUint32(at, true)];
  let end = bytes.length - 22;
  while (end > 0 && long(end) !== 0x06054b50) end--;
  const whole = new Blob([bytes]);
  const parts: Blob[] = [];
  let entry = long(end + 16);
  for (let left = short(end + 8); left > 0; left--) {
    const head = long(entry + 42);
    const start = head + 30 + short(head + 26) + short(head + 28);
    if (short(entry + 10) === DEFLATED) parts.push(whole.slice(start, start + long(entry + 20)));
    entry += 46 + short(entry + 28) + short(entry + 30) + short(entry + 32);
  }
  return parts;
}

const DEFLATED = 8;

/** Unpacks it once and keeps nothing: the sizes that a file tells may be made up. */
async function refuseTooLarge(bytes: Uint8Array<ArrayBuffer>): Promise<void> {
  let size = 0;
  for (const part of packedParts(bytes)) {
    const unpacked = part.stream().pipeThrough(new DecompressionStream('deflate-raw')).getReader();
    for (let next = await unpacked.read(); !next.done; next = await unpacked.read()) {
      size += next.value.length;
      if (size <= MOST_UNPACKED) continue;
      await unpacked.cancel();
      throw new TooLargeWorkbook();
    }
  }
}

async function cellsOf(bytes: Uint8Array<ArrayBuffer>): Promise<Cell[][]> {
  if (isZip(bytes)) await refuseTooLarge(bytes);
  const { read } = await import('@e965/xlsx');
  // Text stays text: guessed as a number, a barcode would lose its zeros.
  const book = isWorkbook(bytes)
    ? read(bytes, { dense: true, cellDates: true })
    : read(decoded(bytes), { dense: true, type: 'string', raw: true });
  const { '!data': lines = [], '!merges': merges = [] } = book.Sheets[book.SheetNames[0] ?? ''] ?? {};
  const heading = Math.max(
    0,
    lines.findIndex(line => line?.some(textOf)),
  );
  for (const range of merges) if (range.s.r > heading) repeatInEachRow(lines, range);
  return lines.slice(heading);
}

function repeatInEachRow(lines: Cell[][], { s: { r: first, c: column }, e: { r: last } }: Range): void {
  const cell = lines[first]?.[column];
  if (!cell) return;
  for (const line of lines.slice(first + 1, last + 1)) if (line) line[column] = { ...cell, merged: true };
}

/** How .xlsx files begin; .xls files begin otherwise. */
const isZip = ([first, second]: Uint8Array) => first === 0x50 && second === 0x4b;
const isWorkbook = (bytes: Uint8Array) => isZip(bytes) || (bytes[0] === 0xd0 && bytes[1] === 0xcf);

/** An Arabic Windows saves CSV in its own code page. */
function decoded(bytes: Uint8Array): string {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  if (bytes.includes(0)) throw new Error('Neither a workbook nor a text.');
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder('windows-1256').decode(bytes);
  }
}

function textOf(cell: Cell): string {
  if (cell?.t !== 'n') return String(cell?.w ?? cell?.v ?? '').trim();
  // Zeros that the sheet shows before a code belong to the code.
  const padded = /^0\d+$/.test(cell.w ?? '') && Number(cell.w) === cell.v;
  return padded ? cell.w! : String(cell.v);
}

const numberIn = (cell: Cell) => (cell?.t === 'n' ? (cell.v as number) : readNumber(textOf(cell)));

import { concat, feed, rasterHeader } from './commands';

/** A sheet as dots: rows from the top, the highest bit of a byte leftmost, 1 is black. */
export type RasterBitmap = {
  /** A multiple of 8. */
  widthDots: number;
  heightDots: number;
  data: Uint8Array | number[];
};

/** Both are for slow links such as Bluetooth. */
export type RasterOptions = {
  /** White stretches travel as paper feeds. */
  skipBlankRuns?: boolean;
  minBlankRun?: number;
  /** Half the rows, each printed twice. */
  doubleHeight?: boolean;
};

/** A cheap printer that gets more rows in one command prints the rest of the picture as letters. */
const BAND_ROWS = 128;

export function raster(bitmap: RasterBitmap, bandRows = BAND_ROWS, options: RasterOptions = {}): Uint8Array {
  const { skipBlankRuns = false, minBlankRun = 8, doubleHeight = false } = options;
  const folded = doubleHeight && bitmap.heightDots > 1;
  const rows = folded ? foldRows(rowsOf(bitmap)) : rowsOf(bitmap);
  const stretches = skipBlankRuns ? splitAtBlankRuns(rows, minBlankRun) : [{ blank: false, rows }];
  return concat(
    stretches.flatMap(({ blank, rows }) =>
      blank ? feeds(rows.length * (folded ? 2 : 1)) : bands(rows, bandRows, folded),
    ),
  );
}

function rowsOf({ widthDots, heightDots, data }: RasterBitmap): Uint8Array[] {
  if (!(widthDots > 0) || widthDots % 8 !== 0) {
    throw new Error(`raster: widthDots must be a positive multiple of 8, got ${widthDots}`);
  }
  const size = widthDots / 8;
  const needed = size * heightDots;
  if (data.length < needed) {
    throw new Error(
      `raster: data too short — need ${needed} bytes for ${widthDots}x${heightDots}, got ${data.length}`,
    );
  }
  const bytes = Array.isArray(data) ? Uint8Array.from(data) : data;
  return Array.from({ length: heightDots }, (_, row) => bytes.subarray(row * size, (row + 1) * size));
}

/** Two rows become one that has the ink of both, so that a thin line survives. */
const foldRows = (rows: Uint8Array[]): Uint8Array[] =>
  chunks(rows, 2).map(([upper, lower]) => Uint8Array.from(upper!, (byte, at) => byte | (lower?.[at] ?? 0)));

type Stretch = { blank: boolean; rows: Uint8Array[] };

function splitAtBlankRuns(rows: Uint8Array[], minBlankRun: number): Stretch[] {
  const stretches: Stretch[] = [];
  let start = 0;
  for (let at = 0; at < rows.length; ) {
    let end = at;
    while (rows[end]?.every(byte => byte === 0)) end++;
    if (end - at >= minBlankRun) {
      stretches.push(
        { blank: false, rows: rows.slice(start, at) },
        { blank: true, rows: rows.slice(at, end) },
      );
      start = end;
    }
    at = end + 1;
  }
  return [...stretches, { blank: false, rows: rows.slice(start) }];
}

const bands = (rows: Uint8Array[], bandRows: number, doubleHeight: boolean): Uint8Array[] =>
  chunks(rows, bandRows).flatMap(band => [rasterHeader(band[0]!.length, band.length, doubleHeight), ...band]);

const feeds = (dots: number): Uint8Array[] =>
  Array.from({ length: Math.ceil(dots / 255) }, (_, at) => feed(dots - at * 255));

const chunks = <T>(list: T[], size: number): T[][] =>
  Array.from({ length: Math.ceil(list.length / size) }, (_, at) => list.slice(at * size, (at + 1) * size));

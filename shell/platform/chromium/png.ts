import { inflateSync } from 'node:zlib';
import type { Pixels } from '../../../shared/printing/ink';

/** Reads a screenshot: eight bits for each colour, with or without opacity, not interlaced. */
export function decodePng(png: Buffer): Pixels {
  const [width, height] = [png.readUInt32BE(16), png.readUInt32BE(20)];
  const channels = png[25] === 6 ? 4 : 3;
  const packed: Buffer[] = [];
  for (let at = 8; at < png.length; at += png.readUInt32BE(at) + 12) {
    if (png.toString('latin1', at + 4, at + 8) === 'IDAT')
      packed.push(png.subarray(at + 8, at + 8 + png.readUInt32BE(at)));
  }
  const lines = inflateSync(Buffer.concat(packed));
  const size = width * channels + 1;
  const data = new Uint8Array(width * height * 4).fill(255);
  let above: Uint8Array = new Uint8Array(size - 1);
  for (let y = 0; y < height; y++) {
    const line = lines.subarray(y * size + 1, (y + 1) * size);
    unfilter(lines[y * size]!, line, above, channels);
    if (channels === 4) data.set(line, y * width * 4);
    else
      for (let at = 0, to = y * width * 4; at < line.length; at++, to += at % 3 ? 1 : 2) data[to] = line[at]!;
    above = line;
  }
  return { width, height, data, order: 'rgba' };
}

/** Each byte is stored as its difference from a guess made of its neighbours. */
function unfilter(filter: number, line: Uint8Array, above: Uint8Array, step: number): void {
  for (let at = 0; filter > 0 && at < line.length; at++) {
    const left = at < step ? 0 : line[at - step]!;
    if (filter === 1) line[at]! += left;
    else if (filter === 2) line[at]! += above[at]!;
    else if (filter === 3) line[at]! += (left + above[at]!) >> 1;
    else line[at]! += nearest(left, above[at]!, at < step ? 0 : above[at - step]!);
  }
}

function nearest(left: number, above: number, corner: number): number {
  const fromLeft = Math.abs(above - corner);
  const fromAbove = Math.abs(left - corner);
  const fromCorner = Math.abs(left + above - 2 * corner);
  if (fromLeft <= fromAbove && fromLeft <= fromCorner) return left;
  return fromAbove <= fromCorner ? above : corner;
}

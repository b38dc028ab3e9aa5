import { crc32, deflateSync } from 'node:zlib';
import type { Printout } from './readJob';

/** White paper on either side of what the head can reach, in bytes of eight dots. */
const MARGIN = 4;

/** The paper as a PNG file, a pixel for each dot. */
export function pictureOf({ rows, widthDots }: Printout): Buffer {
  const size = widthDots / 8 + 2 * MARGIN;
  const lines = rows.map(row => {
    const line = Buffer.alloc(1 + size, 0xff);
    line[0] = 0; // not filtered
    line.set(
      row.map(byte => ~byte),
      1 + MARGIN,
    );
    return line;
  });
  const oneBitOfGrey = Buffer.of(1, 0, 0, 0, 0);
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', Buffer.concat([number(size * 8), number(rows.length), oneBitOfGrey])),
    chunk('IDAT', deflateSync(Buffer.concat(lines))),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(name: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name), data]);
  return Buffer.concat([number(data.length), body, number(crc32(body))]);
}

const number = (value: number) => Buffer.of(value >> 24, value >> 16, value >> 8, value);

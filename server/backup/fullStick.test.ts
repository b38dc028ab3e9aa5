import { readdirSync, utimesSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { scratchFolder } from '../../test/folder';
import { takeCopy } from './copies';

const stick = vi.hoisted(() => ({ folder: '', size: 30 }));

/** Stands for a stick with room for three files of ten bytes. */
vi.mock('node:fs', async importOriginal => {
  const fs = await importOriginal<typeof import('node:fs')>();
  const room = () =>
    fs
      .readdirSync(stick.folder)
      .reduce((left, name) => left - fs.statSync(`${stick.folder}/${name}`).size, stick.size);
  function writeSync(file: number, part: Buffer, from: number, length: number): number {
    if (room() < length) throw Object.assign(new Error('no space left on device'), { code: 'ENOSPC' });
    return fs.writeSync(file, part, from, length);
  }
  return { ...fs, writeSync, statfsSync: () => ({ bavail: room(), bsize: 1 }) };
});

test.each([
  { keep: 2, size: 10, left: [3, 4] },
  { keep: 1, size: 10, left: [4] },
  { keep: 3, size: 10, left: [2, 3, 4] },
  { keep: 4, size: 10, left: [1, 2, 3] }, // nothing that the owner wants to keep is deleted
  { keep: 3, size: 11, left: [1, 2, 3] }, // nor anything for a backup that would not fit all the same
])(
  'a stick that is full of 3 backups, of which $keep are to be kept, has $left after the next of size $size',
  ({ keep, size, left }) => {
    stick.folder = scratchFolder();
    const nameOf = (day: number) => `pos-backup-2025030${day}-080000-cafe.db`;
    for (const day of [1, 2, 3]) {
      writeFileSync(join(stick.folder, nameOf(day)), 'x'.repeat(10));
      utimesSync(join(stick.folder, nameOf(day)), day, day);
    }
    const made = join(scratchFolder(), 'made.db');
    writeFileSync(made, 'x'.repeat(size));
    const order = { databaseFile: '', whenNoFolder: '', name: nameOf(4), folder: stick.folder, keep, made };
    const copy = () => takeCopy(order, () => {});
    if (left.includes(4)) copy();
    else expect(copy).toThrow('no space');
    expect(readdirSync(stick.folder).sort()).toEqual(left.map(nameOf));
  },
);

test('a stick that is full of a replaced computer’s backups takes new ones, and keeps the last of the old ones', () => {
  stick.folder = scratchFolder();
  const made = join(scratchFolder(), 'made.db');
  writeFileSync(made, 'x'.repeat(10));
  const nameOf = (day: number) => `pos-backup-2025030${day}-080000-cafecafe${day < 4 ? 'a' : 'b'}.db`;
  for (const day of [1, 2, 3, 4, 5, 6]) {
    const name = nameOf(day);
    if (day < 4) writeFileSync(join(stick.folder, name), 'x'.repeat(10));
    else
      takeCopy({ databaseFile: '', whenNoFolder: '', name, folder: stick.folder, keep: 2, made }, () => {});
    utimesSync(join(stick.folder, name), day, day);
  }
  expect(readdirSync(stick.folder).sort()).toEqual([3, 5, 6].map(nameOf));
});

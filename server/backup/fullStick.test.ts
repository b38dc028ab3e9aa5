import { readdirSync, utimesSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { scratchFolder } from '../../test/folder';
import { takeCopy } from './copies';

const stick = vi.hoisted(() => ({ folder: '', room: 3 }));

/** Stands for a stick with room for three files. */
vi.mock('node:fs', async importOriginal => {
  const fs = await importOriginal<typeof import('node:fs')>();
  function writeSync(...written: Parameters<typeof fs.writeSync>): number {
    if (fs.readdirSync(stick.folder).length > stick.room)
      throw Object.assign(new Error('no space left on device'), { code: 'ENOSPC' });
    return fs.writeSync(...written);
  }
  return { ...fs, writeSync };
});

test.each([
  { keep: 2, left: [3, 4] },
  { keep: 1, left: [4] },
  { keep: 3, left: [2, 3, 4] },
  { keep: 4, left: [1, 2, 3] }, // nothing that the owner wants to keep is deleted
])(
  'a stick that is full of 3 backups, of which $keep are to be kept, has $left after the next',
  ({ keep, left }) => {
    stick.folder = scratchFolder();
    const nameOf = (day: number) => `pos-backup-2025030${day}-080000-cafe.db`;
    for (const day of [1, 2, 3]) {
      writeFileSync(join(stick.folder, nameOf(day)), 'backup');
      utimesSync(join(stick.folder, nameOf(day)), day, day);
    }
    const made = join(scratchFolder(), 'made.db');
    writeFileSync(made, 'backup');
    const order = { databaseFile: '', whenNoFolder: '', name: nameOf(4), folder: stick.folder, keep, made };
    const copy = () => takeCopy(order, () => {});
    if (left.includes(4)) copy();
    else expect(copy).toThrow('no space');
    expect(readdirSync(stick.folder).sort()).toEqual(left.map(nameOf));
  },
);

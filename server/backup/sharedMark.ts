import { randomUUID } from 'node:crypto';
import type { Driver } from '../db/contract';
import { type BackupFile, LONGEST_FORMER_MARKS, shopIn } from './files';

/**
 * Whether another computer, too, makes backups with this mark, because somebody has copied the shop's file there by
 * hand. Then the folder outside has a newer one than this machine had made before.
 */
export function isMarkShared(mark: string, madeHere: BackupFile[], outside: BackupFile[]): boolean {
  const newestIn = (files: BackupFile[]) =>
    files
      .map(({ name }) => name)
      .filter(name => shopIn(name).mark === mark)
      .sort()
      .at(-1) ?? '';
  return mark !== '' && newestIn(outside) > newestIn(madeHere);
}

/**
 * Lengthens the shop's mark by 16 digits. Returns whether it did: a shop whose own backups are deleted from this machine
 * again and again would otherwise need longer names each time.
 */
export async function takeNewMark(db: Driver): Promise<boolean> {
  const { changes } = await db.run(
    `UPDATE device_identity
        SET former_marks = former_marks || substr(device_id, 1, 8) || ?
      WHERE length(former_marks) <= ?`,
    randomUUID().slice(0, 8),
    LONGEST_FORMER_MARKS - 16,
  );
  return changes > 0;
}

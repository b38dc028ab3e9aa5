import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { quietly } from './diagnostics/log';

/** An online till's identity in the cloud. In a file, so that it outlives everything that its page has stored. */
export function createDeviceId(userData: string) {
  const file = join(userData, 'device-id');
  let held: string | undefined;

  function read(): string {
    held ??= idOf(quietly(() => readFileSync(file, 'utf8')));
    return held;
  }

  /** In memory first: one start never makes two identities, even when the disk fails. */
  function write(value: unknown): void {
    const id = idOf(value);
    if (!id) return;
    held = id;
    try {
      mkdirSync(userData, { recursive: true });
      writeFileSync(file, id);
      console.log('[device-id] stored');
    } catch (error) {
      console.warn(
        `[device-id] not stored, the till will link again at its next start: ${(error as Error).message}`,
      );
    }
  }

  return { read, write };
}

function idOf(value: unknown): string {
  const id = typeof value === 'string' ? value.trim() : '';
  return /^[A-Za-z0-9_-]{1,128}$/.test(id) ? id : '';
}

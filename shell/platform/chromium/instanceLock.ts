import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** The first launch listens on a socket named after its data folder; a second one knocks there and gets false. */
export async function takeInstanceLock(userData: string, onSecondLaunch: () => void): Promise<boolean> {
  const address = addressOf(`tavlin-${createHash('sha256').update(userData).digest('hex').slice(0, 16)}`);
  const listen = () =>
    new Promise<boolean>(resolve => {
      const server = createServer(knock => {
        knock.destroy();
        onSecondLaunch();
      });
      server.on('error', () => resolve(false)).listen(address, () => resolve(true));
    });
  if (await listen()) return true;

  const answered = await new Promise<boolean>(resolve => {
    connect(address, () => resolve(true)).on('error', () => resolve(false));
  });
  if (answered) return false;
  if (address.startsWith('/')) rmSync(address, { force: true }); // left by a crash
  return listen();
}

function addressOf(name: string): string {
  if (process.platform === 'linux') return `\0${name}`;
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), name);
}

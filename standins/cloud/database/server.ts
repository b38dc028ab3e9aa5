import { type ChildProcess, execFile, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import {
  chmodSync,
  chownSync,
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, dirname, join } from 'node:path';
import { promisify } from 'node:util';

export type PostgresServer = {
  start(): Promise<void>;
  /** As a power cut would: nothing is finished, and the next start recovers from the log. */
  stop(): Promise<void>;
};

export const isRoot = process.getuid?.() === 0;

/** Windows has no socket files that Node can reach. Elsewhere the server has no port, so two never meet. */
const WINDOWS_PORT = process.platform === 'win32' ? 20_000 + (process.pid % 20_000) : undefined;

export const databaseUrl = (folder: string, user: string, database: string): string =>
  WINDOWS_PORT
    ? `postgres://${user}@127.0.0.1:${WINDOWS_PORT}/${database}`
    : `postgres://${user}@/${database}?host=${encodeURIComponent(join(folder, 'postgres'))}`;

/** A PostgreSQL of its own in `folder`, running. It ends with this process. */
export async function startPostgres(
  programs: string,
  folder: string,
  durable: boolean,
): Promise<PostgresServer> {
  const data = join(folder, 'postgres');
  // PostgreSQL refuses to run as root.
  const user = isRoot ? { uid: idOfNobody('-u'), gid: idOfNobody('-g') } : undefined;
  const bin = join(user ? reachableCopyOf(programs) : programs, 'bin');
  const options = { ...user, cwd: tmpdir(), env: { ...process.env, LC_ALL: 'C' } };

  if (!existsSync(join(data, 'PG_VERSION'))) {
    mkdirSync(data, { recursive: true, mode: 0o700 });
    if (user) {
      chmodSync(folder, 0o711);
      chownSync(data, user.uid, user.gid);
    }
    // Sorting and letter case as in the shop's file. Only who may enter the folder reaches the socket in it.
    const settings = ['--locale=C', '--encoding=UTF8', '--auth=trust', '--username=postgres', '--no-sync'];
    await promisify(execFile)(join(bin, 'initdb'), ['-D', data, ...settings], options);
  }

  const settings = [
    ...(WINDOWS_PORT
      ? ['listen_addresses=127.0.0.1', `port=${WINDOWS_PORT}`]
      : ['listen_addresses=', `unix_socket_directories=${data}`]),
    `fsync=${durable ? 'on' : 'off'}`,
    'jit=off',
    // Plans are kept, and those made while the tables were empty must not last.
    'autovacuum_naptime=5s',
  ].flatMap(setting => ['-c', setting]);

  let running: ChildProcess | undefined;
  process.on('exit', () => running?.kill('SIGQUIT'));
  const server: PostgresServer = {
    async start() {
      if (running) return;
      running = spawn(join(bin, 'postgres'), ['-D', data, ...settings], {
        ...options,
        stdio: ['ignore', 'ignore', 'pipe'],
      });
      running.once('exit', () => {
        running = undefined;
      });
      await ready(running);
    },
    async stop() {
      if (!running) return;
      running.kill('SIGQUIT');
      await once(running, 'exit');
    },
  };
  await server.start();
  return server;
}

function ready(server: ChildProcess): Promise<void> {
  return new Promise((resolve, reject) => {
    let log = '';
    server.stderr!.on('data', chunk => {
      log = log.slice(-2000) + chunk;
      if (log.includes('ready to accept connections')) resolve();
    });
    server.once('error', reject);
    server.once('close', () => reject(new Error(`PostgreSQL did not start:\n${log}`)));
  });
}

const idOfNobody = (which: string) => Number(execFileSync('id', [which, 'nobody']));

/** The programs where `nobody` can read them. Whoever finishes copying first provides them for all. */
function reachableCopyOf(programs: string): string {
  const copy = join(tmpdir(), `tavlin-postgres-${basename(dirname(programs))}`);
  if (!existsSync(copy)) {
    const fresh = mkdtempSync(`${copy}.`);
    cpSync(programs, fresh, { recursive: true, verbatimSymlinks: true });
    chmodSync(fresh, 0o755);
    try {
      renameSync(fresh, copy);
    } catch {
      rmSync(fresh, { recursive: true });
    }
  }
  if (statSync(copy).uid !== 0) throw new Error(`${copy} is somebody else's: remove it.`);
  return copy;
}

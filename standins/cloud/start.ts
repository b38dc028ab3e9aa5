import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { newToken } from '../../server/access/secrets';
import { serverOf } from '../../server/http/serverOf';
import { openDatabase, shopUrl } from './database/prepare';
import { loadFamilies } from './family';
import { cloudSchema } from './schema';
import { switchKey } from './secrets';

export type CloudOptions = {
  /** Holds the database and the secret. */
  folder: string;
  /** Where PostgreSQL is installed. Without it, this is a further server over the database of a running one. */
  programs?: string;
  port?: number;
  /** Commits wait for the disk, and the folder stays when the cloud ends. */
  durable?: boolean;
};

/** Starts the cloud in this process, on loopback. Nothing may have imported the shop's database handle before. */
export async function startCloud({ folder, programs, port = 0, durable = false }: CloudOptions) {
  mkdirSync(folder, { recursive: true });
  const url = shopUrl(folder);
  Object.assign(process.env, {
    // The cloud's own clock is the shop's: the archive of orders, the accountant's books and salaries go by its days.
    TZ: 'Asia/Amman',
    DB_BACKEND: 'pg',
    DATABASE_URL: url,
    POS_DESKTOP: '',
    CLOUD_SECRET: secretIn(folder),
  });

  let close = async () => {};
  async function end() {
    await close();
    if (programs && !durable) rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
    process.exit();
  }
  for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) process.once(event, end);

  const families = await loadFamilies();
  const [postgres, { createCloudApp }, { db }] = await Promise.all([
    programs ? openDatabase(programs, folder, durable, cloudSchema(families)) : undefined,
    import('./app'),
    import('./database/handle'),
  ]);
  close = async () => {
    // Not waited for: a request that is told to stay silent would keep it open.
    db.close().catch(() => {});
    await postgres?.stop();
  };

  const server = serverOf(createCloudApp(families, postgres)).listen(port, '127.0.0.1');
  await once(server, 'listening');
  const bound = (server.address() as AddressInfo).port;
  process.env.ACTUAL_PORT = String(bound);
  process.env.MENU_BASE_URL ||= `http://127.0.0.1:${bound}/menu`;
  for (const family of families) await family.start?.();
  return { port: bound, key: switchKey(), databaseUrl: url, end };
}

function secretIn(folder: string): string {
  const file = join(folder, 'secret');
  if (!existsSync(file)) writeFileSync(file, newToken(), { mode: 0o600 });
  return readFileSync(file, 'utf8');
}

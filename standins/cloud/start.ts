import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { newToken } from '../../server/access/secrets';
import { serverOf } from '../../server/http/serverOf';
import { prepareDatabase, shopUrl } from './database/prepare';
import { startPostgres } from './database/server';
import { loadFamilies } from './family';
import { cloudSchema } from './schema';
import { switchKey } from './secrets';

export type CloudOptions = {
  /** Holds the database and the secret. */
  folder: string;
  /** Where PostgreSQL is installed. Without it, this is a further server over the database of a running one. */
  programs?: string;
  port?: number;
  /** Commits wait for the disk. */
  durable?: boolean;
};

/** Starts the cloud in this process, on loopback. Nothing may have imported the shop's database handle before. */
export async function startCloud({ folder, programs, port = 0, durable = false }: CloudOptions) {
  mkdirSync(folder, { recursive: true });
  const url = shopUrl(folder);
  Object.assign(process.env, {
    DB_BACKEND: 'pg',
    DATABASE_URL: url,
    POS_DESKTOP: '',
    CLOUD_SECRET: secretIn(folder),
  });

  const [postgres, families, { createCloudApp }, { db }] = await Promise.all([
    programs ? startPostgres(programs, folder, durable) : undefined,
    loadFamilies(),
    import('./app'),
    import('./database/handle'),
  ]);
  if (postgres) await prepareDatabase(folder, cloudSchema(families));

  const server = serverOf(createCloudApp(families, postgres)).listen(port, '127.0.0.1');
  await once(server, 'listening');
  const bound = (server.address() as AddressInfo).port;
  process.env.ACTUAL_PORT = String(bound);
  process.env.MENU_BASE_URL ||= `http://127.0.0.1:${bound}/menu`;
  for (const family of families) await family.start?.();

  async function end() {
    // Not waited for: a request that is told to stay silent would keep it open.
    db.close().catch(() => {});
    await postgres?.stop();
    process.exit();
  }
  for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) process.once(event, end);
  return { port: bound, key: switchKey(), databaseUrl: url, families };
}

function secretIn(folder: string): string {
  const file = join(folder, 'secret');
  if (!existsSync(file)) writeFileSync(file, newToken(), { mode: 0o600 });
  return readFileSync(file, 'utf8');
}

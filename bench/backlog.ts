// How long a sale takes while 100,000 changes go up, pass after pass, to a cloud that takes everything at once.
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import Database from 'better-sqlite3';
import { counterClient } from '../test/client';
import { startShopProcess } from '../test/process';
import { compare } from './figures';

const CHANGES = 100_000;

const folder = mkdtempSync(join(tmpdir(), 'backlog-'));
const file = join(folder, 'pos.db');
const cloud = createServer((req, res) => req.resume().on('end', () => res.end('{}'))).listen(0, '127.0.0.1');
await once(cloud, 'listening');
const shop = await startShopProcess(file);
const till = counterClient(shop.port);

async function slowSale(goesOn: (sales: number) => boolean): Promise<number> {
  const sale = { total: 2, items: [{ name: 'Tea', price: 2, quantity: 1 }] };
  const times: number[] = [];
  while (goesOn(times.length)) {
    const start = performance.now();
    await till.post('/api/orders', sale);
    times.push(performance.now() - start);
    await pause(5);
  }
  return times.sort((a, b) => a - b)[Math.floor(times.length * 0.99)]!;
}

await slowSale(sales => sales < 100);
new Database(file)
  .exec(
    `WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ${CHANGES})
     INSERT INTO sync_outbox (entity, entity_id, op, payload)
     SELECT 'orders', i, 'upsert', (SELECT payload FROM sync_outbox WHERE entity = 'orders' LIMIT 1) FROM n`,
  )
  .close();
const idle = await slowSale(sales => sales < 600);

const ingest_url = `http://127.0.0.1:${(cloud.address() as AddressInfo).port}`;
await till.put('/api/sync-settings', {
  enabled: true,
  business_id: 'bench',
  ingest_key: 'bench',
  ingest_url,
});
let passes = 0;
const start = performance.now();
const busy = slowSale(() => passes < CHANGES / 200);
for (; passes < CHANGES / 200; passes++) await till.post('/api/sync-settings/push');

compare('a sale at the 99th percentile while the backlog drains', await busy, 'idle', idle, 'at most ×2');
console.log(
  `${passes} passes in ${Math.round((performance.now() - start) / 1000)} s; the timer makes 60 an hour.`,
);
await shop.kill();
cloud.close();
rmSync(folder, { recursive: true, force: true });

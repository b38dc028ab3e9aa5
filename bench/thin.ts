// What a thin till's catalog pull costs with 10,000 products, and how long it keeps a request waiting.
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';

const folder = mkdtempSync(join(tmpdir(), 'thin-'));
process.env.DB_PATH = join(folder, 'pos.db');
const db = await (await import('../server/db')).dbPromise;
const { writeSyncConfig } = await import('../server/cloud/config');
const { pullCatalogOnce } = await import('../mobile/catalog/pull');

const many = <Item>(make: (n: number) => Item) => Array.from({ length: 10_000 }, (_, n) => make(n));
const snapshot = {
  categories: [{ id: 'grocery', name: 'بقالة' }],
  inventory: many(n => ({ id: `i${n}`, name: `صنف ${n}`, quantity: 50, avg_cost: 0.4 })),
  products: many(n => ({ id: `p${n}`, name: `صنف ${n}`, price: 1, category: 'بقالة', barcode: `625${n}` })),
  recipes: many(n => ({ product_id: `p${n}`, inventory_id: `i${n}`, quantity: 1 })),
  channel_prices: many(n => ({ product_id: `p${n}`, sales_channel_id: 'sc_restaurant', price: 1 })),
};

let answer = { text: Buffer.alloc(0), etag: '' };
const cloud = createServer((req, res) => {
  const isSame = req.headers['if-none-match'] === answer.etag;
  res.writeHead(isSame ? 304 : 200, { ETag: answer.etag }).end(answer.text);
}).listen(0, '127.0.0.1');
await once(cloud, 'listening');
const web_push_url = `http://127.0.0.1:${(cloud.address() as AddressInfo).port}`;
await writeSyncConfig(db, { web_push_url, web_push_token: 'token', web_push_enabled: 1 });

async function measure(name: string, etag: string): Promise<void> {
  answer = { text: Buffer.from(JSON.stringify(snapshot)), etag };
  const waits = monitorEventLoopDelay({ resolution: 1 });
  waits.enable();
  const started = performance.now();
  const { error, applied } = await pullCatalogOnce(db);
  if (error || applied?.errors.length) throw new Error(error ?? applied?.errors[0]?.reason);
  const ms = Math.round(performance.now() - started);
  console.log(
    `${name.padEnd(36)} ${String(ms).padStart(5)} ms, longest wait ${Math.round(waits.max / 1e6)} ms`,
  );
  waits.disable();
}

await measure('thin till: first pull', 'a');
await measure('nothing changed (304)', 'a');
await measure('nothing changed, sent whole', 'b');
snapshot.inventory[0]!.quantity--;
await measure('one quantity changed', 'c');
snapshot.products[0]!.price++;
await measure('one price changed', 'd');
cloud.close();
rmSync(folder, { recursive: true, force: true });

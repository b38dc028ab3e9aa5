import { mkdtempSync, rmSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { hashCode } from '../../server/access/secrets';
import { generateShop } from '../shop/generate';
import { STAFF } from '../shop/setup';

/** A scratch shop with ten thousand products, on a port of its own. */
export async function openLargeShop() {
  const folder = mkdtempSync(join(tmpdir(), 'till-'));
  process.env.DB_PATH = join(folder, 'pos.db');
  await generateShop(process.env.DB_PATH, { products: 10_000, orders: 500, until: new Date() });
  const { createDesktopApp } = await import('../../server/desktop');
  const { dbPromise } = await import('../../server/db');
  const db = await dbPromise;
  const server = createDesktopApp().listen(0, '127.0.0.1');
  await new Promise(resolve => server.once('listening', resolve));
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  return {
    url,
    /** Products go into the cart without questions, and nobody has to open a shift first. */
    async sellAs(businessType: 'cafe' | 'supermarket') {
      await db.run(
        'UPDATE business_settings SET business_type = ?, modifiers_enabled = ?, features = ? WHERE id = 1',
        [businessType, 0, JSON.stringify({ shifts_required: false })],
      );
    },
    setManagerPin: (pin: string) =>
      db.run('UPDATE license_meta SET admin_pin_hash = ? WHERE id = 1', hashCode(pin)),
    async signIn(): Promise<string> {
      const reply = await fetch(`${url}/api/cashiers/login`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ pin: STAFF[1]!.pin }),
      });
      return reply.text();
    },
    async barcodes(count: number): Promise<string[]> {
      const rows = await db.all<{ barcode: string }>(
        "SELECT barcode FROM products WHERE barcode <> '' ORDER BY id DESC LIMIT ?",
        count,
      );
      return rows.map(({ barcode }) => barcode);
    },
    close() {
      server.closeAllConnections();
      server.close();
      rmSync(folder, { recursive: true, force: true });
    },
  };
}

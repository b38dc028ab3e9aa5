import { createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { onTestFinished } from 'vitest';

/** Another door to the same shop: whoever comes through it is a device on the shop's network. */
export async function networkDoor(shop: { port: number }): Promise<{ port: number }> {
  const door = createServer((req, res) => {
    const { method, url, headers } = req;
    const asked = request(
      { host: '127.0.0.1', port: shop.port, localAddress: '127.0.0.2', method, path: url, headers },
      answer => {
        res.writeHead(answer.statusCode ?? 502, answer.headers);
        answer.pipe(res);
      },
    );
    asked.on('error', () => res.destroy());
    req.pipe(asked);
  }).listen(0, '127.0.0.1');
  await new Promise(resolve => door.once('listening', resolve));
  onTestFinished(() => {
    door.closeAllConnections();
    door.close();
  });
  return { port: (door.address() as AddressInfo).port };
}

/** The server books the next write to this address, and the screen never hears of it. */
export async function loseAnswer(page: Page, path: string): Promise<void> {
  let lost = false;
  await page.route(path, async route => {
    if (lost || route.request().method() === 'GET') return route.fallback();
    lost = true;
    await route.fetch();
    await route.abort();
  });
}

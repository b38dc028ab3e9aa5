import { once } from 'node:events';
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { accessWorkers } from '../server/access/workers';
import { startBackend } from '../server/backend';
import { sentWorkers } from '../server/cloud/sent';
import { dbPromise } from '../server/db';
import type { Driver } from '../server/db/contract';
import { serverOf } from '../server/http/serverOf';
import { kitchenWorkers } from '../server/kitchen/workers';
import { reportWorkers } from '../server/reports/workers';
import { app } from './app';
import { BIND_ADDRESS, HOSTS_LAN } from './hosting';
import { refreshWaiterFeature, startLegs } from './legs';
import { discardChangeQueue } from './store/changeQueue';

/** Nothing listens before the file is ready and the gates know their devices. Rejects without a file or a port. */
export async function startEngine(): Promise<Server> {
  const db = await dbPromise;
  if (HOSTS_LAN) await initDineInState(db);
  const server = await startBackend({
    app,
    host: BIND_ADDRESS,
    name: 'mobile',
    workers: [
      { when: 'ready', start: discardChangeQueue, failure: '[mobile] change queue not discarded: ' },
      { when: 'ready', start: startLegs, failure: '[mobile] cloud legs failed to start: ' },
      ...reportWorkers,
      ...sentWorkers,
      ...kitchenWorkers,
    ],
  });
  await listenOnLoopbackToo(server);
  console.log(`[mobile] Tavlin thin cashier engine on http://${BIND_ADDRESS}:${process.env.ACTUAL_PORT}`);
  return server;
}

async function initDineInState(db: Driver): Promise<void> {
  try {
    for (const { start } of accessWorkers) await start(db);
    await refreshWaiterFeature(db);
  } catch (error) {
    console.error('[mobile] dine-in state init failed:', (error as Error).message);
  }
}

/** The till's own screen and the engine's own bookings come by 127.0.0.1, whatever address the network is given. */
async function listenOnLoopbackToo(server: Server): Promise<void> {
  const { address, port } = server.address() as AddressInfo;
  if (['127.0.0.1', '0.0.0.0', '::'].includes(address)) return;
  const own = serverOf(app).listen(port, '127.0.0.1');
  server.once('close', () => own.close());
  try {
    await once(own, 'listening');
  } catch (error) {
    server.close();
    throw error;
  }
  own.on('error', error => console.error('[mobile] A connection failed:', error));
}

import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { createApp } from './app';
import { type Driver, dbPromise } from './db';
import { listenWalk, portWalkNote } from './http/listenWalk';

/** Work that goes on beside the requests. A worker that fails to start stops neither the others nor the till. */
export type Worker = {
  /** `database`: as soon as the shop's file is open; `ready`: when the preparations have ended too. */
  when: 'database' | 'ready';
  start: (db: Driver) => unknown;
  /** What the log says in front of the error. */
  failure: string;
};

export type Backend = {
  workers: Worker[];
  /** What must have ended, well or badly, before the workers of the `ready` kind start. */
  preparations?: Omit<Worker, 'when'>[];
};

/** Starts the shop's server: it answers at once, and requests wait for the database by themselves. */
export async function startBackend({ workers, preparations = [] }: Backend): Promise<Server> {
  startWorkers(workers, preparations);
  try {
    return await startServer(Number.parseInt(process.env.PORT ?? '', 10));
  } catch (error) {
    console.error('[Server] Unexpected error:', error);
    process.exit(1);
  }
}

export async function startServer(port: number): Promise<Server> {
  const server = await listenWalk(createApp(), {
    port,
    host: '0.0.0.0',
    onAttemptFailed: (...attempt) => console.warn(`[Server] ${portWalkNote(...attempt)}`),
  });
  server.on('error', error => console.error('[Server] A connection failed:', error));
  const bound = (server.address() as AddressInfo).port;
  process.env.ACTUAL_PORT = String(bound);
  console.log(`[Server] Backend running on http://localhost:${bound}`);
  return server;
}

function startWorkers(workers: Worker[], preparations: Omit<Worker, 'when'>[]): void {
  const ready = dbPromise.then(async db => {
    for (const { start, failure } of preparations) await startReporting(async () => start(db), failure);
    return db;
  });
  for (const { when, start, failure } of workers) {
    const opened = when === 'ready' ? ready : dbPromise;
    void startReporting(async () => start(await opened), failure);
  }
}

async function startReporting(start: () => Promise<unknown>, failure: string): Promise<void> {
  try {
    await start();
  } catch (error) {
    console.error(`${failure}${(error as Error).message}`);
  }
}

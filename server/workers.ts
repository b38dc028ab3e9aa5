import { Worker } from 'node:worker_threads';

/** Starts `server/workers/<name>` in a thread of its own, from its source or as built. */
export function startWorker(name: string, workerData?: unknown): Worker {
  const fromSource = import.meta.url.endsWith('.ts');
  if (!fromSource) return new Worker(new URL(`./workers/${name}.js`, import.meta.url), { workerData });
  const source = new URL(`./workers/${name}.ts`, import.meta.url).href;
  return new Worker(new URL('./workerFromSource.mjs', import.meta.url), { workerData, argv: [source] });
}

import { Worker, type WorkerOptions } from 'node:worker_threads';

/** Starts `server/threads/<name>` in a thread of its own, from its source or as built. */
export function startThread(name: string, workerData?: unknown, more: WorkerOptions = {}): Worker {
  const options = { ...more, workerData };
  const fromSource = import.meta.url.endsWith('.ts');
  if (!fromSource) return new Worker(new URL(`./threads/${name}.js`, import.meta.url), options);
  const source = new URL(`./threads/${name}.ts`, import.meta.url).href;
  return new Worker(new URL('./threadFromSource.mjs', import.meta.url), { ...options, argv: [source] });
}

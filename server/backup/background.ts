import { startThread } from '../threads';
import type { BackupAnswer, BackupJob } from '../threads/backup';

let lastJob: Promise<unknown> = Promise.resolve();

/** Reads and writes whole databases in a thread of its own, one job after another: the till goes on selling. */
export function inBackground<T>(job: () => BackupJob): Promise<T> {
  const turn = lastJob.then(() => runAtOnce<T>(job()));
  lastJob = turn.catch(() => {});
  return turn;
}

/** Waits for no other job. */
export function runAtOnce<T>(job: BackupJob): Promise<T> {
  return new Promise((resolve, reject) => {
    const worker = startThread('backup', job);
    worker.on('message', (answer: BackupAnswer) => {
      if ('error' in answer) reject(new Error(answer.error));
      else resolve(answer.result as T);
    });
    worker.on('error', reject);
    worker.on('exit', () => reject(new Error('The backup was interrupted.')));
  });
}

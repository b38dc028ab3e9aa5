import { parentPort, workerData } from 'node:worker_threads';
import { bookedIn } from '../backup/booked';
import { type CopiesOrder, takeCopies } from '../backup/copies';
import { type StageOrder, stageFile } from '../backup/stage';

export type BackupJob =
  | ({ kind: 'copy' } & CopiesOrder)
  | ({ kind: 'stage' } & StageOrder)
  | { kind: 'booked'; databaseFile: string };
export type BackupAnswer = { result: unknown } | { error: string };

const job = workerData as BackupJob;
let answer: BackupAnswer;
try {
  answer = { result: await work() };
} catch (error) {
  answer = { error: (error as Error).message };
}
parentPort!.postMessage(answer);

function work(): unknown {
  if (job.kind === 'copy') return takeCopies(job);
  if (job.kind === 'stage') return stageFile(job);
  return bookedIn(job.databaseFile);
}

import { parentPort, workerData } from 'node:worker_threads';
import { type CopiesOrder, takeCopies } from '../backup/copies';
import { type StageOrder, stageFile } from '../backup/stage';

export type BackupJob = ({ kind: 'copy' } & CopiesOrder) | ({ kind: 'stage' } & StageOrder);
export type BackupAnswer = { result: unknown } | { error: string };

const job = workerData as BackupJob;
let answer: BackupAnswer;
try {
  answer = { result: job.kind === 'copy' ? await takeCopies(job) : await stageFile(job) };
} catch (error) {
  answer = { error: (error as Error).message };
}
parentPort!.postMessage(answer);

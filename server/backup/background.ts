import { startThread } from '../threads';
import type { BackupAnswer, BackupJob } from '../threads/backup';

/** A folder that lets nothing through for so long has been unplugged, or its network is gone. */
const LONGEST_SILENCE = 60_000;

type Patience = { silence?: number };

/**
 * Reads and writes whole databases in a thread of its own, one job after another: the till goes on selling. Jobs on
 * this machine and those that leave it have a turn each, so that a dead folder holds up nothing but itself.
 */
function takingTurns(patience?: Patience) {
  let lastJob: Promise<unknown> = Promise.resolve();
  return <T>(job: () => BackupJob): Promise<T> => {
    const turn = lastJob.then(() => runAtOnce<T>(job(), patience));
    lastJob = turn.catch(() => {});
    return turn;
  };
}

export const onThisMachine = takingTurns();
export const outsideIt = takingTurns({ silence: LONGEST_SILENCE });

/** Waits for no other job. With `silence` it is given up once it has begun and gives no sign of life for so long. */
export function runAtOnce<T>(job: BackupJob, { silence }: Patience = {}): Promise<T> {
  return new Promise((resolve, reject) => {
    const worker = startThread('backup', job);
    let limit: NodeJS.Timeout | undefined;
    const end = (settle: () => void) => {
      clearTimeout(limit);
      settle();
    };
    function listen(longest = silence): void {
      clearTimeout(limit);
      if (silence === undefined) return;
      limit = setTimeout(() => {
        // A thread that waits for the system ends when the system lets it.
        void worker.terminate();
        worker.unref();
        reject(new Error('the folder does not answer (USB or network?)'));
      }, longest);
    }
    worker.on('message', (answer: BackupAnswer) => {
      if ('alive' in answer) return listen(answer.silence);
      end(() =>
        'error' in answer
          ? reject(Object.assign(new Error(answer.error), { code: answer.code }))
          : resolve(answer.result as T),
      );
    });
    worker.on('error', error => end(() => reject(error)));
    worker.on('exit', () => end(() => reject(new Error('The backup was interrupted.'))));
  });
}

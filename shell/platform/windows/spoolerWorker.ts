import { type ChildProcessWithoutNullStreams, spawn } from 'node:child_process';
import { createInterface } from 'node:readline';
import { ANSWER_PREFIX, base64Of, type Command, READY_LINE } from './spoolerScripts';

/** Generous: on a loaded till the compile has taken over 30 seconds, which is when the worker matters most. */
const RAW_WORKER_READY_MS = 120_000;
const RAW_WORKER_MAX_FAILS = 3;

type Worker = {
  process: ChildProcessWithoutNullStreams;
  ready: boolean;
  /** null tells a job that the worker is gone. */
  pending: Map<string, (answer: string | null) => void>;
  jobs: number;
};

/** One process that stays, so that the spooler's calls are compiled once and not for every job of a sale. */
export function createSpoolerWorker([program, args]: Command, readyWithin = RAW_WORKER_READY_MS) {
  let current: Worker | undefined;
  let failures = 0;

  function start(): Worker | undefined {
    if (current || failures >= RAW_WORKER_MAX_FAILS) return current;
    try {
      current = {
        process: spawn(program, args, { windowsHide: true }),
        ready: false,
        pending: new Map(),
        jobs: 0,
      };
      watch(current);
    } catch {
      failures++;
    }
    return current;
  }

  function watch(worker: Worker): void {
    function lost(reason: string) {
      if (current !== worker) return;
      if (!worker.ready) failures++;
      stop(reason);
    }
    const { stdin, stdout, stderr } = worker.process;
    worker.process.on('error', error => lost(`spawn error: ${error.message}`));
    worker.process.on('exit', code => lost(`exited with code ${code}`));
    stdin.on('error', error => lost(`stdin write failed: ${error.message}`));
    stderr.resume();
    createInterface({ input: stdout }).on('line', line => hear(worker, line.trim()));
    setTimeout(() => worker.ready || lost('never became ready'), readyWithin).unref();
  }

  function hear(worker: Worker, line: string): void {
    if (line === READY_LINE) {
      worker.ready = true;
      failures = 0;
    } else if (line.startsWith(ANSWER_PREFIX)) {
      const [id = '', ...answer] = line.slice(ANSWER_PREFIX.length).split(' ');
      worker.pending.get(id)?.(answer.join(' '));
    }
  }

  /** The spooler's answer; null when the worker cannot take the job. No job waits for it to get ready. */
  async function send(printer: string, file: string, timeoutMs: number): Promise<string | null> {
    const worker = start();
    if (!worker?.ready) return null;
    const id = `j${worker.jobs++}`;
    const timer = setTimeout(() => stop('job timed out'), timeoutMs);
    const answer = await new Promise<string | null>(resolve => {
      worker.pending.set(id, resolve);
      worker.process.stdin.write(`${id} ${base64Of(printer)} ${base64Of(file)}\n`);
    });
    clearTimeout(timer);
    worker.pending.delete(id);
    return answer;
  }

  function stop(reason: string): void {
    const worker = current;
    if (!worker) return;
    current = undefined;
    for (const answer of worker.pending.values()) answer(null);
    worker.process.kill();
    console.log(`[print-raw] worker down: ${reason}`);
  }

  return { start, send, stop };
}

import { execFile } from 'node:child_process';
import { rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Spooler } from '../platform';
import { type Command, powerShell, spoolerScript, WORKER_SCRIPT } from './spoolerScripts';
import { createSpoolerWorker } from './spoolerWorker';

let jobFiles = 0;

/** Raw documents through the Windows print spooler: by the worker, and slowly without it. */
export function createWindowsSpooler(host = powerShell, readyWithin?: number): Spooler {
  const worker = createSpoolerWorker(host(WORKER_SCRIPT), readyWithin);
  return {
    start: worker.start,
    stop: worker.stop,
    async send(printer, job, timeoutMs) {
      // By file: a receipt is far longer than a command line may be.
      const file = join(tmpdir(), `tavlin-raw-${process.pid}-${jobFiles++}.bin`);
      try {
        await writeFile(file, job);
        // A printer's refusal is final; the slow way would only get the same one later.
        const answer =
          (await worker.send(printer, file, timeoutMs)) ??
          (await runOnce(host(spoolerScript(printer, file)), timeoutMs));
        return answer === 'ok' ? { success: true } : { success: false, reason: answer || 'unknown' };
      } catch (error) {
        return { success: false, reason: (error as Error).message };
      } finally {
        await rm(file, { force: true }).catch(() => {});
      }
    },
  };
}

function runOnce([program, args]: Command, timeout: number): Promise<string> {
  return new Promise((resolve, reject) => {
    const child = execFile(program, args, { timeout, windowsHide: true }, (error, stdout) => {
      if (!error) return resolve(stdout.trim());
      // The error's own message holds the whole script, which no cashier should have to read.
      reject(
        new Error(
          error.killed ? 'spooler did not answer (timeout)' : `spooler process failed: ${error.code}`,
        ),
      );
    });
    child.stdin?.end();
  });
}

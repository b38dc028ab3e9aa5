import { MINUTE_MS } from '../../server/clock';

const FAILSAFE_MS = 5 * MINUTE_MS;

export type Timer = { tick(): Promise<void>; interval: NodeJS.Timeout };

/** Runs `work` now and at every interval. A tick is skipped while one runs, unless that one seems never to end. */
export function startTimer(name: string, intervalMs: number, work: () => Promise<unknown>): Timer {
  let running: NodeJS.Timeout | undefined;

  async function tick(): Promise<void> {
    if (running) return;
    const failsafe = setTimeout(release, FAILSAFE_MS).unref();
    running = failsafe;
    function release() {
      clearTimeout(failsafe);
      if (running === failsafe) running = undefined;
    }
    try {
      await work();
    } catch (error) {
      console.error(`[mobile] ${name} tick error:`, (error as Error).message);
    } finally {
      release();
    }
  }

  void tick();
  return { tick, interval: setInterval(tick, intervalMs).unref() };
}

import { useEffect } from 'react';
import { pollInterval, useLiveEvents } from '../../app/live/useLiveEvents';
import { printTransport } from '../transports';
import { createJobPrinter } from './jobPrinter';

const POLL = 5000;

/** One for the page, however often it is mounted: it remembers what has printed. */
let printDueJobs: (() => Promise<void>) | undefined;

async function pass(): Promise<void> {
  const printers = (await printTransport().catch(() => undefined))?.kitchen?.printers;
  if (!printers) return;
  printDueJobs ??= createJobPrinter(printers);
  await printDueJobs();
}

/** Keeps printing what waiters, tablets and guests order for the kitchen. */
export function useKitchenJobPrinter(): void {
  const every = pollInterval(useLiveEvents(['print-jobs'], pass), POLL);
  useEffect(() => {
    pass();
    const timer = setInterval(pass, every);
    return () => clearInterval(timer);
  }, [every]);
}

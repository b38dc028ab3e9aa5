/** What this page is printing, and has not told the server of yet. */
export const paperUnderWay = new Set<string>();

/** A printer that is off, or takes nothing more, has been given up by then. */
const LONGEST_MS = 30_000;

/** Whoever ends the program waits for it: the next start would print again what nobody has reported. */
export async function paperIsOut(): Promise<void> {
  const until = performance.now() + LONGEST_MS;
  while (paperUnderWay.size > 0 && performance.now() < until)
    await new Promise(resolve => setTimeout(resolve, 50));
}

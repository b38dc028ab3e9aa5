import { PRINT_WIDTH, readPrintWidth } from '../../shared/printing/width';

const HELD_MS = 15_000;

/**
 * How wide to print: as the page says with its request, else as the local backend says, else as last time. An
 * online till has no backend here, so it only ever learns it from its page.
 */
export function createPrintWidth(backendOrigin: () => string | undefined) {
  let width: number = PRINT_WIDTH.usual;
  let knownAt = Number.NEGATIVE_INFINITY;

  return async function printWidthMm(asked: unknown): Promise<number> {
    const told = readPrintWidth(asked);
    if (told === null && performance.now() - knownAt < HELD_MS) return width;
    width = told ?? (await widthInSettings(backendOrigin())) ?? width;
    knownAt = performance.now();
    return width;
  };
}

async function widthInSettings(origin?: string): Promise<number | null> {
  if (!origin) return null;
  try {
    const answer = await fetch(`${origin}/api/business-settings`, { signal: AbortSignal.timeout(2000) });
    return readPrintWidth((await answer.json()).print_width_mm) ?? PRINT_WIDTH.usual;
  } catch {
    return null;
  }
}

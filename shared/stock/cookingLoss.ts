import { numberOf } from '../money/fils';

/** The raw quantity behind a cooked weight, when cooking takes `lossPercent` of it. */
export function rawFromServed(served: number, lossPercent: unknown): number {
  const loss = Math.min(Math.max(numberOf(lossPercent), 0), 89.999);
  return numberOf(served) / (1 - loss / 100);
}

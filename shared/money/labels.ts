import { numberOf, r3 } from './fils';
import { lineIsTaxable, lineOwnRate, type TaxFacts } from './lines';

/** 16 as "16%", 7.25 as "7.25%". */
export const formatRatePercent = (rate: unknown) => `${r3(numberOf(rate))}%`;

/** What a receipt prints beside a line: nothing when it follows the shop's rate. */
export function lineTaxLabel(line: TaxFacts): string {
  if (!lineIsTaxable(line)) return 'معفى';
  const rate = lineOwnRate(line);
  return rate === null ? '' : formatRatePercent(rate);
}

import type { RefusalFacts } from '../../../../shared/refusals';
import { askForAlikeNames } from './alikeNames';
import { confirmPayout } from './payout';
import { confirmCost } from './unlikelyCost';

type Refused = { code: string; data: unknown };

/** Asks about what looks mistyped. Gives the headers that tell the server the answer, or nothing for "Back". */
export async function askAboutSlip({ code, data }: Refused): Promise<Record<string, string> | null> {
  if (code === 'unlikely_cost')
    return (await confirmCost(data as RefusalFacts['unlikely_cost'])) ? { 'x-unlikely-cost': 'meant' } : null;
  if (code === 'drawer_short')
    return (await confirmPayout(data as RefusalFacts['drawer_short'])) ? { 'x-drawer-short': 'meant' } : null;
  const answer = await askForAlikeNames(data as RefusalFacts['alike_names']);
  return answer ? { 'x-alike-names': answer } : null;
}

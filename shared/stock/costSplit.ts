import { atLeastZero } from '../money/fils';

type Secondary = { quantity: number; unit_cost: number | null };

export type CostAllocation = {
  total_cost: number;
  secondary_cost: number;
  primary_cost: number;
  primary_unit_cost: number;
  secondaries: { quantity: number; unit_cost: number; cost: number }[];
  scale: number;
  warning: 'secondary_exceeds_batch_cost' | null;
};

/**
 * Shares out what a batch cost. By-products take the cost that the owner fixed for them, the primary output
 * the rest: shares by weight or price would move one dish's cost whenever another's price moves.
 */
export function allocateCost(
  batchCost: number,
  primaryQuantity: number,
  secondaries: Secondary[],
): CostAllocation {
  const total = atLeastZero(batchCost);
  const credit = creditOf(secondaries);
  const exceeds = credit > total;
  const scale = exceeds ? total / credit : 1;
  const secondaryCost = credit * scale;
  const primaryCost = Math.max(0, total - secondaryCost);
  return {
    total_cost: total,
    secondary_cost: secondaryCost,
    primary_cost: primaryCost,
    primary_unit_cost: primaryQuantity > 0 ? primaryCost / primaryQuantity : 0,
    secondaries: secondaries.map(secondary => {
      const quantity = atLeastZero(secondary.quantity);
      const unitCost = atLeastZero(secondary.unit_cost) * scale;
      return { quantity, unit_cost: unitCost, cost: quantity * unitCost };
    }),
    scale,
    warning: exceeds ? 'secondary_exceeds_batch_cost' : null,
  };
}

const creditOf = (secondaries: Secondary[]) =>
  secondaries.reduce(
    (sum, { quantity, unit_cost }) => sum + atLeastZero(quantity) * atLeastZero(unit_cost),
    0,
  );

/** What the by-products of one batch take out of its cost. */
export function standardSecondaryCredit(batchCost: number, extras: (Secondary & { type: string })[]): number {
  return Math.min(atLeastZero(batchCost), creditOf(extras.filter(({ type }) => type === 'secondary')));
}

import type { PurchaseOrderLine } from '../../shared/purchasing/orders';
import { largerUnit, unitFactor } from '../../shared/units';

/**
 * What a stored line was bought in, and how many base units one of it is. The books have kilos as grams, when recipes
 * count in grams. Less than one kilo was probably typed in grams.
 */
export function measureOf({ unit, quantity }: Pick<PurchaseOrderLine, 'unit' | 'quantity'>) {
  const larger = largerUnit(unit);
  const size = larger ? unitFactor(larger, unit)! : 1;
  return larger && quantity >= size ? { unit: larger, size } : { unit, size: 1 };
}

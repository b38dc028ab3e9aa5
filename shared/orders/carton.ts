import { numberOf, r3 } from '../money/fils';
import type { OrderLine } from './lines';

/** On the line that sells one, with the pieces that it holds. */
export const cartonName = (product: string, size: number): string => `${product} (كرتونة ${size})`;

/** How a line names, and prices, one piece of what it sells. */
export function pieceOf({
  name,
  price,
  caseUnit,
  unit_factor,
}: OrderLine): Pick<OrderLine, 'name' | 'price'> {
  const size = numberOf(unit_factor);
  return caseUnit && size > 0
    ? { name: name?.replace(cartonName('', size), ''), price: r3(price / size) }
    : { name, price };
}

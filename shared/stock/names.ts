import { nameKey } from '../blanks';
import { mapTuple } from '../mapTuple';

/** Whether a stock item goes by a product's name, or by "name (2)". */
export function tracksName(itemName: string, productName: string): boolean {
  const [stock, product] = mapTuple([itemName, productName], nameKey);
  return stock === product || stock.replace(/ \(\d+\)$/, '') === product;
}

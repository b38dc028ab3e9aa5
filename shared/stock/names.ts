import { nameKey } from '../blanks';

/** As `nameKey` gives them, the names that a product may have whose stock item goes by this one: also without "(2)". */
export function trackedNames(itemName: string): string[] {
  const name = nameKey(itemName);
  return [name, name.replace(/ \(\d+\)$/, '')];
}

export const tracksName = (itemName: string, productName: string): boolean =>
  trackedNames(itemName).includes(nameKey(productName));

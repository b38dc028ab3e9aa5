import type { Client } from './client';
import { makeDish, makeStock, setFeatures } from './makers';
import { withManagerPin } from './manager';
import { openTestShop, type TestShop } from './shop';

export type Cafe = {
  shop: TestShop;
  manager: Client;
  /** A dish for 2 dinars that takes a kilo of `flour`, which costs a dinar. */
  dish: string;
};

/** A café with table service that sells on account. It stays open for a whole file of tests. */
export async function openCafe(): Promise<Cafe> {
  const shop = await openTestShop({ keepOpen: true });
  const manager = await withManagerPin(shop);
  await setFeatures(shop, { tables: true, customers_credit: true });
  const flour = await makeStock(shop, { id: 'flour' });
  return { shop, manager, dish: await makeDish(shop, {}, { [flour]: 1 }) };
}

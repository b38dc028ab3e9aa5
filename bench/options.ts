import { parseArgs } from 'node:util';
import { copyOf, copyOfShop } from './shop/cached';

const { values } = parseArgs({
  options: {
    orders: { type: 'string', default: '100000' },
    products: { type: 'string', default: '10000' },
    // A shop that was generated before, with as many products. An older schema does no harm: the start mends it.
    shop: { type: 'string' },
  },
});

export const products = Number(values.products);

/** A fresh copy of the old shop that the command line asks for. */
export const copyOfOldShop = async (): Promise<string> =>
  values.shop ? copyOf(values.shop, `run${process.pid}`) : copyOfShop(products, Number(values.orders));

import { groupedBy } from '../groupedBy';
import { EPS, numberOf, sumOf } from './fils';
import { lineCostOf, type MoneyLine, unitPaidOf } from './lines';

/** Who buys so much of one product gets so much of another, or of the same, for less. */
export type ProductOffer = {
  buy_product_id: string;
  buy_qty: number;
  get_product_id: string;
  get_qty: number;
  /** "free", "percent" or "fixed". */
  discount_type: string;
  discount_value: number;
};

export type PromoLine = Pick<MoneyLine, 'price' | 'quantity' | 'lineDiscount'> & {
  id?: string | number | null;
  /** Sold as a carton. Other lines have a `unit_factor` as well: the weight that a label's price buys. */
  caseUnit?: boolean | number | null;
  unit_factor?: number | null;
};

/** A dish on the house has not been bought, and cannot be had for less. It only counts towards a minimum bill. */
export const isGivenFree = (line: PromoLine) => lineCostOf(line) < EPS;

/** What the guest pays for of one product, the cheapest first. `pieces` are those in a carton. */
type Product = { quantity: number; lines: { quantity: number; price: number; pieces: number }[] };

const piecesIn = ({ caseUnit, unit_factor }: PromoLine) => (caseUnit && numberOf(unit_factor)) || 1;

function productsOf(lines: PromoLine[]): Map<string, Product> {
  const paidFor = lines.filter(line => String(line.id ?? '') !== '' && !isGivenFree(line));
  const products = [...groupedBy(paidFor, line => String(line.id))].map(([id, own]): [string, Product] => [
    id,
    {
      quantity: sumOf(own.map(line => numberOf(line.quantity))),
      lines: own
        .map(line => ({
          quantity: numberOf(line.quantity),
          price: unitPaidOf(line),
          pieces: piecesIn(line),
        }))
        .sort((a, b) => a.price - b.price),
    },
  ]);
  return new Map(products);
}

/**
 * How much of a product the offers have given, from its cheapest on, and how much has earned them, from its dearest
 * on. What has earned may earn by other offers too; what is given is there for none.
 */
type Used = { given: number; earned: number };

type Grant = { units: number; amount: number };
export const NOTHING: Grant = { units: 0, amount: 0 };

/**
 * Where several offers want the same dishes, it matters which is tried first: of six cups "buy 2, get 1" leaves
 * none for "buy 1, get 1", which alone gives three. The guest gets what is worth most.
 */
export function offersOnProducts<Offer extends ProductOffer>(
  rules: Offer[],
  basket: PromoLine[],
): Map<Offer, Grant> {
  if (rules.length === 0) return new Map();
  const products = productsOf(basket);
  const alone = new Map(rules.map(rule => [rule, grantOf(rule, products, new Map())]));
  const giving = rules.filter(rule => alone.get(rule)!.amount > 0);
  const worthOf = (grants: Map<Offer, Grant>) => sumOf([...grants.values()].map(({ amount }) => amount));
  let best = new Map<Offer, Grant>();
  for (const first of giving) {
    const used = new Map<Product, Used>();
    const inOrder = [first, ...giving.filter(rule => rule !== first)];
    const grants = new Map(inOrder.map(rule => [rule, grantOf(rule, products, used)]));
    if (worthOf(grants) > worthOf(best) + EPS) best = grants;
    // Each gives what it gives alone: none takes anything from another, nor leaves it the dearer ones.
    if (giving.every(rule => Math.abs(grants.get(rule)!.amount - alone.get(rule)!.amount) < EPS)) break;
  }
  return best;
}

/**
 * What an offer gives of that which others have left, and notes it as used. Everything counts as it is sold, so that
 * "10 + 1" may mean cartons. Only of another product an offer gives pieces: nobody gets a carton for two bars of soap.
 */
function grantOf(rule: ProductOffer, products: Map<string, Product>, used: Map<Product, Used>): Grant {
  const bought = products.get(String(rule.buy_product_id));
  const wanted = products.get(String(rule.get_product_id));
  const buy = numberOf(rule.buy_qty);
  const get = numberOf(rule.get_qty);
  if (!bought || !wanted || !(buy > 0) || !(get > 0)) return NOTHING;
  const usedOf = (product: Product) => used.get(product) ?? { given: 0, earned: 0 };
  const { given, earned } = usedOf(wanted);
  const mayEarn = bought.quantity - usedOf(bought).given;
  const goods = linesBetween(wanted, given, wanted.quantity - earned, bought !== wanted);
  const left = sumOf(goods.map(({ quantity }) => quantity));
  const units =
    bought === wanted
      ? Math.min(wholeGroups(mayEarn, buy + get), wholeGroups(left, get)) * get
      : Math.min(wholeGroups(mayEarn, buy) * get, left);
  let rest = units;
  let amount = 0;
  let taken = 0;
  for (const { quantity, price, pieces } of goods) {
    const free = Math.min(quantity, rest);
    rest -= free;
    amount += free * discountPerUnit(rule, price);
    taken += free / pieces;
  }
  if (!(amount > 0)) return NOTHING;
  used.set(wanted, { given: given + taken, earned });
  const before = usedOf(bought);
  const earning = Math.ceil(units / get - EPS) * buy;
  used.set(bought, { ...before, earned: Math.max(before.earned, earning) });
  return { units, amount };
}

/** Weighed goods: 0.3 kg hold three groups of 0.1 kg, though 0.3 / 0.1 comes out just below 3. */
const wholeGroups = (quantity: number, group: number) => Math.floor(quantity / group + EPS);

/** A part of a product's lines, as they are sold or with their cartons opened. */
function linesBetween({ lines }: Product, from: number, to: number, opened: boolean): Product['lines'] {
  let end = 0;
  return lines.map(line => {
    const start = end;
    end += line.quantity;
    const quantity = Math.max(0, Math.min(end, to) - Math.max(start, from));
    const pieces = opened ? line.pieces : 1;
    return { quantity: quantity * pieces, price: line.price / pieces, pieces };
  });
}

function discountPerUnit({ discount_type, discount_value }: ProductOffer, price: number): number {
  const value = numberOf(discount_value);
  if (discount_type === 'percent') return (price * Math.min(value, 100)) / 100;
  return discount_type === 'fixed' ? Math.min(value, price) : price;
}

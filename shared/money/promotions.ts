import { addDaysYmd } from '../days';
import { groupedBy } from '../groupedBy';
import { tidyCode } from '../people';
import { EPS, numberOf, r3, sumOf } from './fils';
import { lineDiscountOf, lineGrossOf, type MoneyLine } from './lines';
import { promoLocalClock, promoParseHm, type ShopClock } from './promotionClock';

/** An offer, with the conditions under which it holds; an empty condition always holds. */
export type PromotionRule = {
  id: string;
  name: string;
  /** "buy_x_get_y" or "order_discount". */
  type: string;
  buy_product_id: string;
  buy_qty: number;
  get_product_id: string;
  get_qty: number;
  /** "free", "percent" or "fixed". */
  discount_type: string;
  discount_value: number;
  starts_at: string;
  ends_at: string;
  days_of_week: string;
  start_time: string;
  end_time: string;
  channel_id: string;
  min_subtotal: number;
  coupon_code: string;
};

/** With what only the back office reads. */
export type StoredPromotion = PromotionRule & { active: 0 | 1; priority: number };

/** `POST /api/promotions`, `PUT /api/promotions/:id`. A whole rule: what is left out is no condition. */
export type PromotionRequest = Omit<StoredPromotion, 'id'>;

/** A product that is gone has no name. */
export type ListedPromotion = StoredPromotion & {
  buy_product_name: string | null;
  get_product_name: string | null;
};

/** What an offer granted in a period. */
export type PromotionUsage = { id: string; name: string; orders: number; units: number; amount: number };
/** `GET /api/promotions/usage` */
export type PromotionUsageReply = { from: string; to: string; promotions: PromotionUsage[] };

/** The sale that the offers are held against. */
export type PromoContext = {
  /** The instant at which the sale is priced; a sale that is sent late brings its own. */
  now: Date;
  /** Minutes from UTC to the shop's clock; without it the machine's own clock counts. */
  tzOffsetMin?: number | null;
  channelId?: string;
  coupons?: string[];
  /** Offers that the bill already carries; they hold for as long as the bill lives. */
  carriedIds?: ReadonlySet<string>;
};

export type PromoLine = Pick<MoneyLine, 'price' | 'quantity' | 'lineDiscount'> & {
  id?: string | number | null;
  caseUnit?: unknown;
};

/** What one offer granted, as it is stored on the order. */
export type AppliedPromotion = { id: string; name: string; units: number; amount: number };

export type Promotions = { discount: number; applied: AppliedPromotion[] };

function promoEligible(
  rule: PromotionRule,
  subtotal: number,
  context: Partial<PromoContext>,
  clock: ShopClock,
): boolean {
  if (context.carriedIds?.has(String(rule.id))) return true;
  const { ymd, dow } = dayOfOffer(rule, clock);
  if (rule.starts_at && ymd < rule.starts_at) return false;
  if (rule.ends_at && ymd > rule.ends_at) return false;
  const days = String(rule.days_of_week ?? '')
    .split(',')
    .filter(day => day.trim() !== '');
  if (days.length > 0 && !days.some(day => day.trim() === String(dow))) return false;
  if (!withinHours(rule, clock.minutes)) return false;
  if (rule.min_subtotal > 0 && subtotal < rule.min_subtotal - EPS) return false;
  if (rule.channel_id && rule.channel_id !== (context.channelId ?? '')) return false;
  const code = couponKey(rule.coupon_code);
  return code === '' || (context.coupons ?? []).some(coupon => couponKey(coupon) === code);
}

const couponKey = (code: unknown) => tidyCode(String(code ?? '')).toUpperCase();

/** Whether some offer asks for this code, now or at another time. */
export const isCoupon = (code: string, offers: Pick<PromotionRule, 'coupon_code'>[]): boolean =>
  offers.some(offer => couponKey(offer.coupon_code) === couponKey(code));

function hoursOf({ start_time, end_time }: PromotionRule) {
  const start = promoParseHm(start_time);
  const end = promoParseHm(end_time);
  return { start, end, pastMidnight: start !== null && end !== null && start > end };
}

/** Where an offer's hours run past midnight, the whole night counts as the day on which it began. */
function dayOfOffer(rule: PromotionRule, clock: ShopClock): Pick<ShopClock, 'ymd' | 'dow'> {
  const { start, pastMidnight } = hoursOf(rule);
  if (!pastMidnight || clock.minutes >= start!) return clock;
  return { ymd: addDaysYmd(clock.ymd, -1), dow: (clock.dow + 6) % 7 };
}

function withinHours(rule: PromotionRule, minutes: number): boolean {
  const { start, end, pastMidnight } = hoursOf(rule);
  if (start === end) return true;
  const started = start === null || minutes >= start;
  const running = end === null || minutes < end;
  return pastMidnight ? started || running : started && running;
}

/**
 * What the offers take off a basket. The rules come in the order in which they are to be tried: of the order
 * discounts only the first one that gives something applies, offers on products add up.
 */
export function computePromotions(
  basket: PromoLine[],
  rules: PromotionRule[],
  context: Partial<PromoContext> = {},
): Promotions {
  if (!Array.isArray(basket) || !Array.isArray(rules) || rules.length === 0)
    return { discount: 0, applied: [] };
  const lines = basket.filter(Boolean);
  const subtotal = sumOf(lines.map(lineGrossOf));
  const paidFor = sumOf(lines.filter(line => !isGivenFree(line)).map(lineGrossOf));
  const clock = promoLocalClock(context.now ?? new Date(), context.tzOffsetMin);
  const products = productsOf(lines);
  const applied: AppliedPromotion[] = [];
  let discount = 0;
  let orderDiscountTaken = false;
  for (const rule of rules.filter(Boolean)) {
    const isOrderDiscount = rule.type === 'order_discount';
    if (isOrderDiscount ? orderDiscountTaken : rule.type !== 'buy_x_get_y') continue;
    if (!promoEligible(rule, subtotal, context, clock)) continue;
    const units = isOrderDiscount ? 1 : discountedUnits(rule, products);
    const price = isOrderDiscount ? paidFor : (products.get(String(rule.get_product_id))?.price ?? 0);
    const amount = units * discountPerUnit(rule, price);
    if (!(amount > 0)) continue;
    orderDiscountTaken ||= isOrderDiscount;
    applied.push({ id: rule.id, name: rule.name, units, amount: r3(amount) });
    discount += amount;
  }
  return { discount: r3(Math.min(discount, paidFor)), applied };
}

/** An offer stands on a bill once, with all that it gave. */
export const joinOffers = (offers: AppliedPromotion[]): AppliedPromotion[] =>
  [...groupedBy(offers, ({ id }) => id).values()].map(grants => ({
    ...grants[0]!,
    units: sumOf(grants.map(({ units }) => numberOf(units))),
    amount: r3(sumOf(grants.map(({ amount }) => numberOf(amount)))),
  }));

type Product = { quantity: number; price: number };

/** A dish on the house has not been bought, and cannot be had for less. It only counts towards a minimum bill. */
const isGivenFree = (line: PromoLine) => lineGrossOf(line) - lineDiscountOf(line) <= 0;

/**
 * What the guest pays for of each product, at the price of its first line. A carton's counts only where there
 * are no single ones: for one bottle more the whole carton would be free.
 */
function productsOf(lines: PromoLine[]): Map<string, Product> {
  const products = new Map<string, Product>();
  const singlesFirst = lines.toSorted((a, b) => Number(Boolean(a.caseUnit)) - Number(Boolean(b.caseUnit)));
  for (const line of singlesFirst) {
    const id = String(line.id ?? '');
    if (id === '' || isGivenFree(line)) continue;
    const product = products.get(id);
    if (product) product.quantity += numberOf(line.quantity);
    else products.set(id, { quantity: numberOf(line.quantity), price: numberOf(line.price) });
  }
  return products;
}

function discountedUnits(rule: PromotionRule, products: Map<string, Product>): number {
  const { buy_product_id, get_product_id } = rule;
  const buy = numberOf(rule.buy_qty);
  const get = numberOf(rule.get_qty);
  if (!buy_product_id || !get_product_id || !(buy > 0) || !(get > 0)) return 0;
  const bought = products.get(String(buy_product_id))?.quantity ?? 0;
  if (buy_product_id === get_product_id) return wholeGroups(bought, buy + get) * get;
  const inBasket = products.get(String(get_product_id))?.quantity ?? 0;
  return Math.min(wholeGroups(bought, buy) * get, inBasket);
}

/** Weighed goods: 0.3 kg hold three groups of 0.1 kg, though 0.3 / 0.1 comes out just below 3. */
const wholeGroups = (quantity: number, group: number) => Math.floor(quantity / group + EPS);

function discountPerUnit({ type, discount_type, discount_value }: PromotionRule, price: number): number {
  const value = numberOf(discount_value);
  if (discount_type === 'percent') return (price * Math.min(value, 100)) / 100;
  if (discount_type === 'fixed' || type === 'order_discount') return Math.min(value, price);
  return price;
}

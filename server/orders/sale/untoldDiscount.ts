import { atMostTheLines, linesSum } from '../../../shared/money/charges';
import { EPS, ROUNDING, r3 } from '../../../shared/money/fils';
import {
  computePromotions,
  type PromoContext,
  type PromotionRule,
  type Promotions,
} from '../../../shared/money/promotions';
import { discountBehind, taxInclusiveTotal } from '../../../shared/money/tax';
import type { OrderLine } from '../../../shared/orders/lines';
import { MINUTE_MS } from '../../clock';
import type { SaleBody } from './body';
import { pointsWorth } from './customer';
import type { SalePrice } from './price';
import type { ShopRules } from './rules';

/** So long a cart may lie there, or its checkout stand open, and still be sold with the offers of its time. */
const CART_MINUTES = 60;
const STEP_MINUTES = 5;

/** What the cart may have been given instead of the offers that run now: those of before, or none. */
function* earlierOffers(
  lines: OrderLine[],
  offers: PromotionRule[],
  context: PromoContext,
): Generator<Promotions> {
  for (let ago = STEP_MINUTES; ago <= CART_MINUTES; ago += STEP_MINUTES) {
    const now = new Date(context.now.getTime() - ago * MINUTE_MS);
    yield computePromotions(lines, offers, { ...context, now });
  }
  yield { discount: 0, applied: [] };
}

/**
 * A till sends its total and what it took off by hand. Where the total is lower than all that explains it, the
 * rest was taken off by hand too, and counts as such.
 */
export function withUntoldDiscount(
  price: SalePrice,
  { lines, points }: SaleBody,
  { settings, offers, taxRate }: ShopRules,
  context: PromoContext,
): SalePrice {
  const { total, orderDiscount, serviceCharge } = price;
  const missing = ({ discount: promoDiscount }: Promotions) =>
    taxInclusiveTotal(lines, {
      orderDiscount,
      promoDiscount,
      serviceCharge,
      loyaltyDiscount: settings.loyalty_enabled ? pointsWorth(points, settings) : 0,
      ratePct: taxRate,
    }) - total;
  const isRounding = (amount: number) => Math.abs(amount) <= ROUNDING + EPS;

  const untold = missing(price.promotions);
  if (isRounding(untold)) return price;
  for (const promotions of earlierOffers(lines, offers, context)) {
    if (isRounding(missing(promotions))) return { ...price, promotions };
  }
  if (untold < 0) return price;
  const { discounts, net } = linesSum(lines);
  const byHand = atMostTheLines(orderDiscount + discountBehind(lines, untold, taxRate), { net });
  return { ...price, orderDiscount: byHand, discountTotal: r3(discounts + byHand) };
}

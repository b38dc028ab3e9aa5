import type { OffersGiven } from '../../shared/envelopes';
import { parseJsonArray } from '../../shared/json';
import { numberOf } from '../../shared/money/fils';
import type { AppliedPromotion, Promotions } from '../../shared/money/promotions';

/** The offers that a stored order or an envelope carries. */
export const offersOf = (order: Partial<Record<keyof OffersGiven, unknown>>): Promotions => ({
  discount: numberOf(order.promotion_discount),
  applied: parseJsonArray<AppliedPromotion>(order.applied_promotions).filter(Boolean),
});

/** The same for an envelope. */
export const offersGiven = ({ discount, applied }: Promotions): OffersGiven => ({
  ...(discount > 0 && { promotion_discount: discount }),
  applied_promotions: applied,
});

import { parseJsonArray } from '../../shared/json';
import { numberOf } from '../../shared/money/fils';
import type { AppliedPromotion, Promotions } from '../../shared/money/promotions';

/** The offers that a stored order or an envelope carries. */
export const offersOf = (order: {
  promotion_discount?: unknown;
  applied_promotions?: unknown;
}): Promotions => ({
  discount: numberOf(order.promotion_discount),
  applied: parseJsonArray<AppliedPromotion>(order.applied_promotions).filter(Boolean),
});

/**
 * The same for an envelope. A till says which offers it gave, also when there was none: the cloud does not know
 * their conditions, and would give some of its own.
 */
export const offersGiven = ({ discount, applied }: Promotions) => ({
  ...(discount > 0 && { promotion_discount: discount }),
  applied_promotions: applied,
});

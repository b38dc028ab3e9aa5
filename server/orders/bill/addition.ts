import { groupedBy } from '../../../shared/groupedBy';
import { parseJsonArray } from '../../../shared/json';
import { numberOf, r3, sumOf } from '../../../shared/money/fils';
import type { AppliedPromotion, Promotions } from '../../../shared/money/promotions';
import type { OrderLine } from '../../../shared/orders/lines';
import type { Driver } from '../../db';
import type { OrderRow } from '../../db/rows';
import { assertNotFiled } from '../frozen';
import { changeBill } from './frame';

/** What a round or a merged bill brings along, priced already. */
type Addition = {
  /** The bill's lines with the new ones. */
  lines: OrderLine[];
  total: number;
  cost: number;
  discountTotal: number;
  serviceCharge: number;
  promotions: Promotions;
};

/** Adds to a bill's running figures and gives its new total. What was on it is not priced again. */
export async function addToBill(db: Driver, bill: OrderRow, added: Addition): Promise<number> {
  assertNotFiled(bill);
  const total = r3(bill.total + added.total);
  const offers = joinOffers([...offersOf(bill).applied, ...added.promotions.applied]);
  await changeBill(db, bill, {
    items: JSON.stringify(added.lines),
    total,
    cogs_total: r3(bill.cogs_total + added.cost),
    discount_total: r3(bill.discount_total + added.discountTotal),
    service_charge_total: r3(bill.service_charge_total + r3(added.serviceCharge)),
    promotion_discount: r3(bill.promotion_discount + added.promotions.discount),
    applied_promotions: offers.length > 0 ? JSON.stringify(offers) : '',
  });
  return total;
}

/** The offers that a stored order or an envelope carries. */
export const offersOf = (order: {
  promotion_discount?: unknown;
  applied_promotions?: unknown;
}): Promotions => ({
  discount: numberOf(order.promotion_discount),
  applied: parseJsonArray<AppliedPromotion>(order.applied_promotions).filter(Boolean),
});

/** The same for an envelope. A till says which offers it gave: the cloud may not know their conditions. */
export const offersGiven = ({ discount, applied }: Promotions) =>
  discount > 0 && { promotion_discount: discount, applied_promotions: applied };

/** An offer stands on the bill once, with all that it gave. */
function joinOffers(offers: AppliedPromotion[]): AppliedPromotion[] {
  return [...groupedBy(offers, ({ id }) => id).values()].map(grants => ({
    ...grants[0]!,
    units: sumOf(grants.map(({ units }) => numberOf(units))),
    amount: r3(sumOf(grants.map(({ amount }) => numberOf(amount)))),
  }));
}

import { parseJsonArray } from '../json';
import { linesSum, serviceChargeAfterChange } from './charges';
import { atLeastZero, numberOf, r3, sumOf } from './fils';
import { lineDiscountOf, lineOwnRate, type MoneyLine } from './lines';
import {
  type AppliedPromotion,
  computePromotions,
  type PromoLine,
  type PromotionRule,
  type Promotions,
} from './promotions';
import { orderTaxRate, taxInclusiveTotal } from './tax';

/** What an order has stored of its money, as it stands before the change. */
export type StoredMoney = {
  items: string;
  discount_total: number;
  promotion_discount: number;
  applied_promotions: string;
  service_charge_total: number;
  loyalty_discount: number;
  /** Null on an order of an older file. */
  tax_rate: number | null;
};

type SoldLine = MoneyLine & PromoLine;

type RepriceRules = {
  /** The offers that the order carries, as far as the shop still has them. */
  offers: PromotionRule[];
  /** The shop's own service charge in percent; 0 when it adds none. */
  servicePercent: number;
  /** Today's, for an order that has stored none. */
  taxRate: number;
  now: Date;
};

/** What happens to the discount on the whole bill; without either it stays. */
export type BillDiscountChange = {
  /** In dinars, in the place of the stored one. */
  invoiceDiscount?: number;
  /** In dinars, on top of the stored one. */
  addInvoiceDiscount?: number;
};

export type RebuiltOrderMoney = {
  total: number;
  /** All that was taken off by hand, on lines and on the bill. */
  discountTotal: number;
  serviceChargeTotal: number;
  /** The bill's own discount, held within the bill. */
  orderDiscount: number;
  serviceCharge: number;
  /** What the bill asks for before points are taken off, in the money in which discounts are typed. */
  beforePoints: number;
  promo: Promotions;
  appliedPromotionsJson: string;
  /** At which the order is priced for good; null leaves an order of an older file without one. */
  taxRate: number | null;
};

/**
 * Prices a bill again whose lines or discount change. It keeps what it was sold with: its own discount, its
 * offers, its service charge and the points that paid a part of it.
 */
export function repriceOrder(
  stored: StoredMoney,
  lines: SoldLine[],
  rules: RepriceRules,
  { invoiceDiscount, addInvoiceDiscount = 0 }: BillDiscountChange = {},
): RebuiltOrderMoney {
  const before = linesSum(parseJsonArray<MoneyLine>(stored.items));
  const after = linesSum(lines);
  // One stored figure holds the discounts of the lines and that of the bill.
  const storedDiscount = Math.max(0, numberOf(stored.discount_total) - before.discounts);
  const wanted = invoiceDiscount ?? storedDiscount + atLeastZero(addInvoiceDiscount);
  const orderDiscount = Math.min(atLeastZero(wanted), Math.max(0, after.net));
  const promo = carriedPromotions(stored, lines, after.net, rules);
  const taxRate = orderTaxRate(stored, rules.taxRate);
  const serviceCharge = serviceChargeAfterChange({
    stored: stored.service_charge_total,
    oldBase: before.net - storedDiscount - atLeastZero(stored.promotion_discount),
    newBase: after.net - orderDiscount - promo.discount,
    shopPercent: rules.servicePercent,
    linesGross: after.gross,
  });
  return {
    total: taxInclusiveTotal(lines, {
      orderDiscount,
      promoDiscount: promo.discount,
      serviceCharge,
      loyaltyDiscount: stored.loyalty_discount,
      ratePct: taxRate,
    }),
    discountTotal: r3(after.discounts + orderDiscount),
    serviceChargeTotal: r3(serviceCharge),
    orderDiscount,
    serviceCharge,
    beforePoints: r3(Math.max(0, after.net - orderDiscount - promo.discount) + serviceCharge),
    promo,
    appliedPromotionsJson: promo.applied.length > 0 ? JSON.stringify(promo.applied) : '',
    taxRate,
  };
}

/** Whether a basket charges what it did before, line by line. */
export function chargesTheSame(lines: SoldLine[], before: (SoldLine | null)[]): boolean {
  const chargeOf = (line: SoldLine | null) =>
    line && [
      String(line.id ?? ''),
      numberOf(line.price),
      numberOf(line.quantity),
      lineDiscountOf(line),
      Boolean(line.tax_exempt),
      lineOwnRate(line),
      Boolean(line.price_includes_tax),
    ];
  return JSON.stringify(lines.map(chargeOf)) === JSON.stringify(before.map(chargeOf));
}

/** What a bill with these figures comes to at one tax rate, after parts of it were priced at several. */
export function totalAtRate(
  bill: Omit<StoredMoney, 'applied_promotions' | 'tax_rate'>,
  ratePct: number,
): number {
  const lines = parseJsonArray<MoneyLine>(bill.items);
  return taxInclusiveTotal(lines, {
    // One stored figure holds the discounts of the lines and that of the bill.
    orderDiscount: Math.max(0, numberOf(bill.discount_total) - linesSum(lines).discounts),
    promoDiscount: atLeastZero(bill.promotion_discount),
    serviceCharge: bill.service_charge_total,
    loyaltyDiscount: bill.loyalty_discount,
    ratePct,
  });
}

export function carriedOfferIds({ applied_promotions }: Pick<StoredMoney, 'applied_promotions'>): string[] {
  const ids = parseJsonArray<AppliedPromotion | null>(applied_promotions).map(offer =>
    String(offer?.id ?? ''),
  );
  return [...new Set(ids)].filter(id => id !== '');
}

/** Only the units of an offer follow the new lines. A bill never gains an offer that it was not sold with. */
function carriedPromotions(
  stored: StoredMoney,
  lines: PromoLine[],
  linesNet: number,
  { offers, now }: RepriceRules,
): Promotions {
  const carriedIds = new Set(carriedOfferIds(stored));
  if (carriedIds.size === 0) return { discount: 0, applied: [] };
  // What a deleted offer gave cannot be worked out again.
  if (offers.length < carriedIds.size) {
    const discount = Math.min(atLeastZero(stored.promotion_discount), Math.max(0, linesNet));
    return { discount, applied: parseJsonArray(stored.applied_promotions) };
  }
  const onOrder = offers.filter(({ type }) => type === 'order_discount');
  const granted = orderOffersOfRounds(stored, lines, onOrder);
  if (granted.length === 0) return computePromotions(lines, offers, { now, carriedIds });
  const onProducts = offers.filter(offer => !onOrder.includes(offer));
  const { discount, applied } = computePromotions(lines, onProducts, { now, carriedIds });
  const all = discount + sumOf(granted.map(({ amount }) => amount));
  return { discount: r3(Math.min(all, linesSum(lines).gross)), applied: [...applied, ...granted] };
}

/**
 * One sale gets one offer on its whole order, but each round of a bill is a sale. Where several rounds got one,
 * they keep what they were given: worked out again as one sale, the bill would rise. A percentage shrinks with it.
 */
function orderOffersOfRounds(
  stored: StoredMoney,
  lines: PromoLine[],
  offers: PromotionRule[],
): AppliedPromotion[] {
  const before = linesSum(parseJsonArray<MoneyLine>(stored.items)).gross;
  const left = before > 0 ? Math.min(1, linesSum(lines).gross / before) : 1;
  const granted = parseJsonArray<AppliedPromotion | null>(stored.applied_promotions).flatMap(grant => {
    const offer = offers.find(({ id }) => id === grant?.id);
    if (!grant || !offer) return [];
    return [
      { ...grant, amount: r3(numberOf(grant.amount) * (offer.discount_type === 'percent' ? left : 1)) },
    ];
  });
  return sumOf(granted.map(({ units }) => numberOf(units))) > 1 ? granted : [];
}

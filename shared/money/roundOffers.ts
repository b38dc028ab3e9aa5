import { groupedBy } from '../groupedBy';
import { linesSum } from './charges';
import { numberOf, r3, sumOf } from './fils';
import type { LineOffers, MoneyLine } from './lines';
import {
  type AppliedPromotion,
  computePromotions,
  joinOffers,
  type PromoContext,
  type PromoLine,
  type PromotionRule,
  type Promotions,
} from './promotions';

export type RoundLine = MoneyLine & PromoLine & { round_id?: string };

/** Whether an order has been sold at once. Then its lines need no stamps: they all have the order's offers. */
export const isOneSale = (lines: (RoundLine | null)[]): boolean =>
  !lines.some(line => line?.round_id || line?.offers);

/** For the lines of one round; nothing where it got no offer. */
export function offersOnLines(lines: MoneyLine[], { discount, applied }: Promotions): LineOffers | undefined {
  if (applied.length === 0) return undefined;
  const { net } = linesSum(lines);
  return { ids: applied.map(({ id }) => id), share: net > 0 ? discount / net : 0 };
}

export const withOffers = <Line extends RoundLine>(line: Line, offers: LineOffers | undefined): Line => {
  const { offers: _, ...plain } = line;
  return (offers ? { ...plain, offers } : plain) as Line;
};

/** An order as it was sold. */
type Sold = { lines: (RoundLine | null)[]; applied: AppliedPromotion[] };

/**
 * Works the offers of a bill out again for its new lines, round by round. Only their units follow the lines: no round
 * gains an offer that it was not sold with.
 */
export function offersOfRounds<Line extends RoundLine>(
  sold: Sold,
  lines: Line[],
  offers: PromotionRule[],
  now: Date,
): { promo: Promotions; lines: Line[] } {
  const carriedIds = new Set(sold.applied.map(({ id }) => id));
  const idsOf = offerIdsIn(sold);
  const rounds = groupedBy(lines, line => JSON.stringify([line.round_id || '', ...idsOf(line)]));
  // Dinars off a whole order are not given again for a line that was moved here from another bill.
  const left = new Map(sold.applied.map(({ id, units }) => [id, numberOf(units)]));
  const isLeft = ({ id, type, discount_type }: PromotionRule) =>
    rounds.size < 2 || type !== 'order_discount' || discount_type === 'percent' || left.get(id)! > 0;

  const inRounds = lines.some(line => line.round_id);
  const stamps = new Map<Line, LineOffers | undefined>();
  const given = [...rounds.values()].map(round => {
    const own = offers.filter(offer => idsOf(round[0]!).includes(offer.id) && isLeft(offer));
    const promo = offersOfRound(round, own, { now, carriedIds });
    for (const { id } of promo.applied) left.set(id, left.get(id)! - 1);
    for (const line of round) stamps.set(line, offersOnLines(round, promo));
    return promo;
  });
  return {
    promo: {
      discount: r3(sumOf(given.map(({ discount }) => discount))),
      applied: joinOffers(given.flatMap(({ applied }) => applied)),
    },
    lines: lines.map(line => withOffers(line, inRounds ? stamps.get(line) : undefined)),
  };
}

/** An offer that gives nothing while a dish is on the house stays with the round, and returns with the dish's price. */
function offersOfRound(
  round: RoundLine[],
  offers: PromotionRule[],
  context: Partial<PromoContext>,
): Promotions {
  const { discount, applied } = computePromotions(round, offers, context);
  if (!round.some(line => line.lineDiscount)) return { discount, applied };
  const atFullPrice = round.map(line => ({ ...line, lineDiscount: null }));
  const waiting = computePromotions(atFullPrice, offers, context).applied.filter(
    ({ id }) => !applied.some(given => given.id === id),
  );
  return { discount, applied: [...applied, ...waiting.map(offer => ({ ...offer, amount: 0 }))] };
}

/** Tells with which of an order's offers a line was sold. */
function offerIdsIn({ lines, applied }: Sold): (line: RoundLine) => string[] {
  const all = applied.map(({ id }) => id);
  const stamped = lines.some(line => line?.offers);
  // A bill of an older file does not say which round had which.
  if (!stamped && !isOneSale(lines)) return () => all;
  const firstSale = stamped ? lines.find(line => line && !line.round_id)?.offers?.ids : all;
  return line => {
    const own = line.offers?.ids ?? (line.round_id ? [] : (firstSale ?? []));
    return all.filter(id => own.includes(id));
  };
}

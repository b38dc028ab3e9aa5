export const ORDER_TYPES = ['dine_in', 'takeaway', 'delivery'] as const;
export type OrderType = (typeof ORDER_TYPES)[number];

const ORDER_TYPE_ALIASES: Readonly<Record<string, OrderType>> = {
  dine_in: 'dine_in',
  dinein: 'dine_in',
  takeaway: 'takeaway',
  take_away: 'takeaway',
  delivery: 'delivery',
};

/** "Dine-In" or "take away" as the books write them; null for what is no order type. */
export function normalizeOrderType(value: unknown): OrderType | null {
  const spelling = (typeof value === 'string' ? value : '')
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
  return Object.hasOwn(ORDER_TYPE_ALIASES, spelling) ? ORDER_TYPE_ALIASES[spelling]! : null;
}

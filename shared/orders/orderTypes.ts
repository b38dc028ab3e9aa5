import { recordOf } from '../recordOf';

export const ORDER_TYPES = ['dine_in', 'takeaway', 'delivery'] as const;
export type OrderType = (typeof ORDER_TYPES)[number];

const SPELLINGS: Readonly<Record<string, OrderType>> = {
  ...recordOf(ORDER_TYPES, type => type),
  dinein: 'dine_in',
  take_away: 'takeaway',
};

/** "Dine-In" or "take away" as the books write them; null for what is no order type. */
export function normalizeOrderType(value: unknown): OrderType | null {
  const spelling = (typeof value === 'string' ? value : '')
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, '_');
  return Object.hasOwn(SPELLINGS, spelling) ? SPELLINGS[spelling]! : null;
}

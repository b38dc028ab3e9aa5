/** Where money that the shop pays out comes from: the till's drawer, or the owner, the bank, the safe. */
export type PaidFrom = 'drawer' | 'external';

/** Only cash can leave the drawer, and only when that is said. */
export const paidFromOf = (paidFrom: unknown, method = 'Cash'): PaidFrom =>
  paidFrom === 'drawer' && method === 'Cash' ? 'drawer' : 'external';

import { HALF_FILS } from '../../../shared/money/fils';
import type { AgeingBuckets } from '../../../shared/reports/customers';
import { DAY_MS } from '../../clock';
import type { CustomerTransactionRow } from '../../db/rows';

export type DebtEntry = Pick<CustomerTransactionRow, 'type' | 'amount' | 'created_at'>;

type Debt = { since: string; unpaid: number };

/**
 * What a customer owed at an instant, by age. `ledger` is oldest first; payments clear the earliest debts, so only
 * what is really overdue grows old.
 */
export function ageingOf(ledger: DebtEntry[], asOf: number) {
  const debts: Debt[] = [];
  let credit = 0;
  for (const { type, amount, created_at } of ledger) {
    if (type === 'payment') {
      credit += payOff(debts, amount);
      continue;
    }
    const covered = Math.min(credit, amount);
    credit -= covered;
    if (amount - covered > HALF_FILS) debts.push({ since: created_at, unpaid: amount - covered });
  }

  const aged = { balance: 0, current: 0, d31_60: 0, d61_90: 0, over90: 0, oldest_days: 0 };
  for (const { since, unpaid } of debts) {
    const days = Math.max(0, Math.floor((asOf - Date.parse(since)) / DAY_MS));
    aged.balance += unpaid;
    aged[bucketOf(days)] += unpaid;
    if (days > aged.oldest_days) aged.oldest_days = days;
  }
  aged.balance -= credit;
  return aged;
}

/** Returns the money that is left. */
function payOff(debts: Debt[], money: number): number {
  let left = money;
  while (left > 0 && debts[0]) {
    const paid = Math.min(left, debts[0].unpaid);
    left -= paid;
    debts[0].unpaid -= paid;
    if (debts[0].unpaid <= HALF_FILS) debts.shift();
  }
  return left;
}

/** A debt whose time cannot be read counts among the oldest. */
function bucketOf(days: number): keyof AgeingBuckets {
  if (days <= 30) return 'current';
  if (days <= 60) return 'd31_60';
  return days <= 90 ? 'd61_90' : 'over90';
}

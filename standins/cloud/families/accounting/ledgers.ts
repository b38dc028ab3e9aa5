import { localDayOf } from '../../../../server/localDays';
import { ledgerSumSql } from '../../../../server/money/ledgers';
import { r3 } from '../../../../shared/money/fils';
import { formatOrderRef } from '../../../../shared/orders/reference';
import type { AccountingLists, CustomerLine } from '../../../../shared/web/accounting';
import { db } from '../../database/handle';
import type { Period } from './period';

type StoredLine = Omit<CustomerLine, 'order_ref'> & { order_id: string | null; order_seq: number | null };

export async function customerLedger({ fromISO, toISO }: Period): Promise<CustomerLine[]> {
  const lines = await db.all<StoredLine>(
    `SELECT t.created_at AS date, COALESCE(c.name, '') AS customer, t.type, t.amount, t.method, t.notes,
            t.cashier_name AS cashier, t.order_id, o.order_seq, COALESCE(o.branch_id, s.branch_id) AS branch_id
       FROM customer_transactions t
       LEFT JOIN customers c ON c.id = t.customer_id
       LEFT JOIN orders o ON o.id = t.order_id
       LEFT JOIN shifts s ON s.id = t.shift_id
      WHERE t.created_at >= ? AND t.created_at < ? ORDER BY t.created_at, t.id`,
    [fromISO, toISO],
  );
  return lines.map(({ order_id, order_seq, ...line }) => ({
    ...line,
    date: localDayOf(line.date),
    order_ref: order_id ? formatOrderRef(order_seq, order_id) : '',
  }));
}

/** Those who owe or are owed something, the largest debt first. */
export const unsettled = <Account extends { balance: number }>(accounts: Account[]): Account[] =>
  accounts
    .map(account => ({ ...account, balance: r3(account.balance) }))
    .filter(({ balance }) => balance !== 0)
    .sort((a, b) => b.balance - a.balance);

export async function customerBalances({ toISO }: Period) {
  const balance = ledgerSumSql('customer_transactions', 'c', 't.created_at < ?');
  const customers = await db.all<AccountingLists['customer_balances'][number]>(
    `SELECT c.name AS customer, c.phone, ${balance} AS balance FROM customers c ORDER BY c.name, c.id`,
    toISO,
  );
  return unsettled(customers);
}

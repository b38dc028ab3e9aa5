import { localDayOf } from '../../../../server/localDays';
import { ledgerSumSql } from '../../../../server/money/ledgers';
import { r3 } from '../../../../shared/money/fils';
import { formatOrderRef } from '../../../../shared/orders/reference';
import type { AccountingLists, CustomerLine, SupplierLine } from '../../../../shared/web/accounting';
import { db } from '../../database/handle';
import type { Period } from './period';

type StoredLine = Omit<CustomerLine, 'order_ref'> & { order_id: string | null; order_seq: number | null };

export async function customerLedger({ fromISO, toISO }: Period): Promise<CustomerLine[]> {
  const lines = await db.all<StoredLine>(
    `SELECT t.created_at AS date, COALESCE(c.name, '') AS customer, t.type, t.amount, t.method, t.notes,
            t.cashier_name AS cashier, t.order_id, o.order_seq
       FROM customer_transactions t
       LEFT JOIN customers c ON c.id = t.customer_id
       LEFT JOIN orders o ON o.id = t.order_id
      WHERE t.created_at >= ? AND t.created_at < ? ORDER BY t.created_at, t.id`,
    [fromISO, toISO],
  );
  return lines.map(({ order_id, order_seq, ...line }) => ({
    ...line,
    date: localDayOf(line.date),
    order_ref: order_id ? formatOrderRef(order_seq, order_id) : '',
  }));
}

export async function supplierLedger({ fromISO, toISO }: Period): Promise<SupplierLine[]> {
  const lines = await db.all<SupplierLine>(
    `SELECT t.created_at AS date, COALESCE(s.name, '') AS supplier, t.type, t.amount, t.method, t.notes,
            COALESCE(p.reference, '') AS po_reference
       FROM supplier_transactions t
       LEFT JOIN suppliers s ON s.id = t.supplier_id
       LEFT JOIN purchase_orders p ON p.id = t.po_id
      WHERE t.created_at >= ? AND t.created_at < ? ORDER BY t.created_at, t.id`,
    [fromISO, toISO],
  );
  return lines.map(line => ({ ...line, date: localDayOf(line.date) }));
}

const unsettled = <Account extends { balance: number }>(accounts: Account[]): Account[] =>
  accounts
    .map(account => ({ ...account, balance: r3(account.balance) }))
    .filter(({ balance }) => balance !== 0)
    .sort((a, b) => b.balance - a.balance);

const BY_PERIOD_END = 't.created_at < ?';

export async function balancesAtEnd({ toISO }: Period) {
  const customers = await db.all<AccountingLists['customer_balances'][number]>(
    `SELECT c.name AS customer, c.phone, ${ledgerSumSql('customer_transactions', 'c', BY_PERIOD_END)} AS balance
       FROM customers c ORDER BY c.name, c.id`,
    toISO,
  );
  const suppliers = await db.all<AccountingLists['supplier_balances'][number]>(
    `SELECT s.name AS supplier, s.phone,
            s.opening_balance + ${ledgerSumSql('supplier_transactions', 's', BY_PERIOD_END)} AS balance
       FROM suppliers s ORDER BY s.name, s.id`,
    toISO,
  );
  return { customer_balances: unsettled(customers), supplier_balances: unsettled(suppliers) };
}

import { parseJsonArray } from '../../shared/json';
import { r3 } from '../../shared/money/fils';
import type { PurchaseInvoice } from '../../shared/purchasing/ledger';
import { branchColumn, type Driver } from '../db/contract';
import { foldedSql } from '../db/search';
import { LIVE_PURCHASE_SQL } from '../expenses/book';
import { readText } from '../http/body';

type Condition = [sql: string, ...params: string[]];

/** The first of the date filters that the query has, and its search. */
export function readLedgerFilter(query: Record<string, unknown>): Condition[] {
  const search = readText(query.q);
  const searched = ['e.invoice_no', 'e.description', 's.name', 'po.reference'];
  const matches = searched.map(column => `${foldedSql(column)} LIKE ${foldedSql('?')}`).join(' OR ');
  const found: Condition = [`(${matches})`, ...searched.map(() => `%${search}%`)];
  return [...dateFilter(query), ...(search ? [found] : [])];
}

function dateFilter({ date, month, startDate, endDate }: Record<string, unknown>): Condition[] {
  const day = 'substr(e.date, 1, 10)';
  const [on, within, from, to] = [readText(date), readText(month, 7), readText(startDate), readText(endDate)];
  if (on) return [[`${day} = ?`, on]];
  if (within) return [['e.date LIKE ?', `${within}%`]];
  const bounds: Condition[] = [
    [`${day} >= ?`, from],
    [`${day} <= ?`, to],
  ];
  return bounds.filter(([, bound]) => bound);
}

type LedgerRow = Omit<PurchaseInvoice, 'items' | 'subtotal'> & { invoice_text: string | null };

/** Every purchase once, newest first. It reads the expense book alone: orders would show their deliveries again. */
export async function listPurchases(db: Driver, filter: Condition[]): Promise<PurchaseInvoice[]> {
  const rows = await db.all<LedgerRow>(
    `SELECT e.id, e.description AS vendor, e.amount, e.date, e.invoice_text, e.po_id, e.return_id,
            COALESCE(NULLIF(e.supplier_id, ''), po.supplier_id, '') AS supplier_id,
            COALESCE(s.name, '') AS supplier_name, COALESCE(s.tax_number, '') AS supplier_tax_number,
            e.invoice_no, COALESCE(po.reference, '') AS reference, COALESCE(po.status, '') AS status,
            e.source, e.tax_invoice, e.tax_rate, e.tax_amount, e.paid_from${await branchColumn(db, 'expenses', 'e')}
       FROM expenses e
       LEFT JOIN purchase_orders po ON po.id = e.po_id
       LEFT JOIN suppliers s ON s.id = COALESCE(NULLIF(e.supplier_id, ''), po.supplier_id)
      WHERE ${[LIVE_PURCHASE_SQL, ...filter.map(([sql]) => sql)].join(' AND ')}
      ORDER BY e.date DESC, e.id DESC`,
    filter.flatMap(([, ...params]) => params),
  );
  return rows.map(({ invoice_text, ...row }) => ({
    ...row,
    items: parseJsonArray(invoice_text),
    subtotal: r3(row.amount - row.tax_amount),
  }));
}

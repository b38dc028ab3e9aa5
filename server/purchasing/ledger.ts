import { parseJsonArray } from '../../shared/json';
import { r3 } from '../../shared/money/fils';
import type { PurchaseInvoice } from '../../shared/purchasing/ledger';
import { branchColumn, type Driver } from '../db/contract';
import { foldedSql } from '../db/search';
import { LIVE_PURCHASE_SQL } from '../expenses/book';
import { readText } from '../http/body';

type Asked = Partial<Record<'q' | 'date' | 'month' | 'startDate' | 'endDate', unknown>>;

/** The first day that is asked for, and the last: from the first of the date filters that the query has. */
function daysOf({ date, month, startDate, endDate }: Asked): [string, string] {
  const [day, within] = [readText(date), readText(month, 7)];
  if (day) return [day, day];
  // Every day that begins with the month's text lies between these two.
  if (within) return [within, `${within}99`];
  return [readText(startDate), readText(endDate) || '9999'];
}

type LedgerRow = Omit<PurchaseInvoice, 'items' | 'subtotal'> & { invoice_text: string | null };

/** Every purchase once, newest first. It reads the expense book alone: orders would show their deliveries again. */
export async function listPurchases(db: Driver, asked: Asked): Promise<PurchaseInvoice[]> {
  const search = readText(asked.q);
  const searched = search ? ['e.invoice_no', 'e.description', 's.name', 'po.reference'] : [];
  const found = searched.map(column => `${foldedSql(column)} LIKE ${foldedSql('?')}`).join(' OR ');
  const rows = await db.all<LedgerRow>(
    `SELECT e.id, e.description AS vendor, e.amount, e.date, e.invoice_text, e.po_id, e.return_id,
            COALESCE(NULLIF(e.supplier_id, ''), po.supplier_id, '') AS supplier_id,
            COALESCE(s.name, '') AS supplier_name, COALESCE(s.tax_number, '') AS supplier_tax_number,
            e.invoice_no, COALESCE(po.reference, '') AS reference, COALESCE(po.status, '') AS status,
            e.source, e.tax_invoice, e.tax_rate, e.tax_amount, e.paid_from${await branchColumn(db, 'expenses', 'e')}
       FROM expenses e
       LEFT JOIN purchase_orders po ON po.id = e.po_id
       LEFT JOIN suppliers s ON s.id = COALESCE(NULLIF(e.supplier_id, ''), po.supplier_id)
      WHERE ${LIVE_PURCHASE_SQL} AND substr(e.date, 1, 10) BETWEEN ? AND ? AND (${found || '1 = 1'})
      ORDER BY e.date DESC, e.id DESC`,
    [...daysOf(asked), ...searched.map(() => `%${search}%`)],
  );
  return rows.map(({ invoice_text, ...row }) => ({
    ...row,
    items: parseJsonArray(invoice_text),
    subtotal: r3(row.amount - row.tax_amount),
  }));
}

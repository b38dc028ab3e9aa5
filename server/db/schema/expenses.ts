import { index, type Table, table } from './table';

/** What the shop spends: purchases and running costs, and the costs that return every month. */
export const expenseTables: Table[] = [
  table(
    'expenses',
    `
      id TEXT PRIMARY KEY
      description TEXT NOT NULL
      amount REAL NOT NULL -- tax included; negative on a purchase return, as is tax_amount
      date TEXT NOT NULL
      invoice_text TEXT -- JSON: the purchased lines
      type TEXT NOT NULL DEFAULT 'purchase' -- purchase or operating
      category TEXT NOT NULL DEFAULT ''
      recurring_expense_id TEXT
      paid_from TEXT NOT NULL DEFAULT '' -- drawer or external
      voided_at TEXT NOT NULL DEFAULT '' -- no figure counts a voided row
      voided_by TEXT NOT NULL DEFAULT ''
      void_reason TEXT NOT NULL DEFAULT ''
      po_id TEXT NOT NULL DEFAULT ''
      return_id TEXT NOT NULL DEFAULT ''
      supplier_id TEXT NOT NULL DEFAULT ''
      invoice_no TEXT NOT NULL DEFAULT ''
      source TEXT NOT NULL DEFAULT '' -- operating, receipt, return, restock, import or sync
      tax_invoice INTEGER NOT NULL DEFAULT 0
      tax_rate REAL NOT NULL DEFAULT 0 -- percent
      tax_amount REAL NOT NULL DEFAULT 0 -- what of the amount can be reclaimed
    `,
    [index('idx_expenses_date', 'date'), index('idx_expenses_po', 'po_id')],
  ),

  table(
    'recurring_expenses',
    `
      id TEXT PRIMARY KEY
      name TEXT NOT NULL
      category TEXT NOT NULL DEFAULT ''
      amount REAL NOT NULL
      start_date TEXT NOT NULL
      active INTEGER NOT NULL DEFAULT 1
      last_generated_month TEXT NOT NULL DEFAULT '' -- YYYY-MM
    `,
  ),
];

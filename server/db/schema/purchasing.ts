import { index, type Table, table } from './table';

/** Suppliers, what the shop owes them, and the goods ordered from and returned to them. */
export const purchasingTables: Table[] = [
  table(
    'suppliers',
    `
      id TEXT PRIMARY KEY
      name TEXT NOT NULL
      phone TEXT NOT NULL DEFAULT ''
      notes TEXT NOT NULL DEFAULT ''
      opening_balance REAL NOT NULL DEFAULT 0 -- owed before the supplier was entered here
      active INTEGER NOT NULL DEFAULT 1
      created_at TEXT NOT NULL DEFAULT (datetime('now'))
      tax_registered INTEGER NOT NULL DEFAULT 0
      tax_number TEXT NOT NULL DEFAULT ''
      prices_include_tax INTEGER NOT NULL DEFAULT 0 -- as on the supplier's last tax invoice
    `,
    [index('idx_suppliers_phone', 'phone')],
  ),

  table(
    'supplier_transactions',
    `
      id TEXT PRIMARY KEY
      supplier_id TEXT NOT NULL
      type TEXT NOT NULL -- purchase and adjustment add to what is owed; payment, return, reversal take off
      amount REAL NOT NULL -- always positive
      po_id TEXT
      method TEXT NOT NULL DEFAULT ''
      notes TEXT NOT NULL DEFAULT ''
      cashier_id TEXT NOT NULL DEFAULT ''
      cashier_name TEXT NOT NULL DEFAULT ''
      shift_id TEXT
      created_at TEXT NOT NULL DEFAULT (datetime('now'))
      paid_from TEXT NOT NULL DEFAULT '' -- drawer or external
    `,
    [index('idx_supplier_tx_supplier', 'supplier_id, created_at')],
  ),

  table(
    'purchase_orders',
    `
      id TEXT PRIMARY KEY
      supplier_id TEXT NOT NULL DEFAULT ''
      status TEXT NOT NULL DEFAULT 'draft' -- draft, partial, received, cancelled or voided
      reference TEXT NOT NULL DEFAULT ''
      notes TEXT NOT NULL DEFAULT ''
      total REAL NOT NULL DEFAULT 0 -- subtotal + tax_total
      created_by TEXT NOT NULL DEFAULT ''
      created_at TEXT NOT NULL DEFAULT (datetime('now'))
      received_at TEXT NOT NULL DEFAULT ''
      invoice_no TEXT NOT NULL DEFAULT ''
      invoice_date TEXT NOT NULL DEFAULT ''
      tax_invoice INTEGER NOT NULL DEFAULT 0
      prices_include_tax INTEGER NOT NULL DEFAULT 0
      tax_rate REAL NOT NULL DEFAULT 0 -- percent
      subtotal REAL NOT NULL DEFAULT 0
      tax_total REAL NOT NULL DEFAULT 0
    `,
    [index('idx_po_supplier', 'supplier_id'), index('idx_po_invoice', 'invoice_no')],
  ),

  table(
    'purchase_order_lines',
    `
      id TEXT PRIMARY KEY
      po_id TEXT NOT NULL
      product_id TEXT NOT NULL DEFAULT ''
      inventory_id TEXT NOT NULL DEFAULT ''
      unit TEXT NOT NULL DEFAULT ''
      name TEXT NOT NULL DEFAULT ''
      quantity REAL NOT NULL DEFAULT 0 -- in the item's base unit, as received_qty
      unit_cost REAL NOT NULL DEFAULT 0 -- net, of one base unit, never rounded
      pack_id TEXT NOT NULL DEFAULT ''
      pack_name TEXT NOT NULL DEFAULT '' -- name and factor as they were when the line was written
      pack_qty REAL NOT NULL DEFAULT 0
      pack_factor REAL NOT NULL DEFAULT 1
      pack_unit_cost REAL NOT NULL DEFAULT 0
      tax_rate REAL NOT NULL DEFAULT 0 -- percent
      tax_amount REAL NOT NULL DEFAULT 0
      received_qty REAL NOT NULL DEFAULT 0
      unstocked_qty REAL NOT NULL DEFAULT 0 -- of these, what went into no stock
      stocked_in TEXT -- the item that a product's goods went into
      item_factor REAL -- units of the item in one of the line; NULL: the line is counted in the item's unit
      sort_order INTEGER NOT NULL DEFAULT 0 -- its place on the paper
    `,
    [index('idx_po_lines_po', 'po_id')],
  ),

  table(
    'purchase_deliveries',
    `
      id TEXT PRIMARY KEY -- the caller's; the row is the answer that a repeat gets
      po_id TEXT NOT NULL
      stocked INTEGER NOT NULL DEFAULT 0
      complete INTEGER NOT NULL DEFAULT 0
      booked REAL NOT NULL DEFAULT 0
    `,
  ),

  table(
    'purchase_returns',
    `
      id TEXT PRIMARY KEY
      po_id TEXT NOT NULL DEFAULT ''
      supplier_id TEXT NOT NULL DEFAULT ''
      credit_note_no TEXT NOT NULL DEFAULT ''
      date TEXT NOT NULL DEFAULT ''
      reason TEXT NOT NULL DEFAULT ''
      subtotal REAL NOT NULL DEFAULT 0
      tax_total REAL NOT NULL DEFAULT 0
      total REAL NOT NULL DEFAULT 0
      created_by TEXT NOT NULL DEFAULT ''
      created_at TEXT NOT NULL DEFAULT (datetime('now'))
    `,
    [
      index('idx_purchase_returns_supplier', 'supplier_id, date DESC'),
      index('idx_purchase_returns_po', 'po_id'),
    ],
  ),

  table(
    'purchase_return_lines',
    `
      id TEXT PRIMARY KEY
      return_id TEXT NOT NULL DEFAULT ''
      po_line_id TEXT NOT NULL DEFAULT ''
      product_id TEXT NOT NULL DEFAULT ''
      inventory_id TEXT NOT NULL DEFAULT ''
      name TEXT NOT NULL DEFAULT ''
      unit TEXT NOT NULL DEFAULT ''
      quantity REAL NOT NULL DEFAULT 0
      unit_cost REAL NOT NULL DEFAULT 0
      tax_rate REAL NOT NULL DEFAULT 0
      tax_amount REAL NOT NULL DEFAULT 0
    `,
    [index('idx_pr_lines_return', 'return_id'), index('idx_pr_lines_po_line', 'po_line_id')],
  ),
];

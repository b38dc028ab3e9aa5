import { index, type Table, table } from './table';

/** Customers, what they owe and the points that they collect. */
export const customerTables: Table[] = [
  table(
    'customers',
    `
      id TEXT PRIMARY KEY
      name TEXT NOT NULL
      phone TEXT NOT NULL DEFAULT ''
      notes TEXT NOT NULL DEFAULT ''
      credit_limit REAL -- without one any debt is allowed
      active INTEGER NOT NULL DEFAULT 1
      created_at TEXT NOT NULL DEFAULT (datetime('now'))
      loyalty_points REAL NOT NULL DEFAULT 0 -- always the signed sum of the customer's loyalty_ledger rows
    `,
    [index('idx_customers_phone', 'phone')],
  ),

  // The debt is the sum of these rows and is stored nowhere else.
  table(
    'customer_transactions',
    `
      id TEXT PRIMARY KEY
      customer_id TEXT NOT NULL
      type TEXT NOT NULL -- sale and adjustment add to the debt, payment takes off
      amount REAL NOT NULL -- always positive
      order_id TEXT
      method TEXT NOT NULL DEFAULT ''
      notes TEXT NOT NULL DEFAULT ''
      cashier_id TEXT NOT NULL DEFAULT ''
      cashier_name TEXT NOT NULL DEFAULT ''
      shift_id TEXT
      created_at TEXT NOT NULL DEFAULT (datetime('now'))
    `,
    [
      index('idx_customer_tx_customer', 'customer_id, created_at'),
      // Holds all that a balance adds up, so that a list of customers reads no ledger rows.
      index('idx_customer_tx_balance', 'customer_id, type, amount'),
      index('idx_customer_tx_order', 'order_id'),
      index('idx_customer_tx_paid', 'shift_id', "type = 'payment'"),
    ],
  ),

  table(
    'loyalty_ledger',
    `
      id TEXT PRIMARY KEY
      customer_id TEXT NOT NULL
      order_id TEXT NOT NULL DEFAULT ''
      type TEXT NOT NULL -- earn, redeem_void, adjust_add give points; redeem, earn_void, adjust_sub take them
      points REAL NOT NULL -- always positive
      cashier_id TEXT NOT NULL DEFAULT ''
      cashier_name TEXT NOT NULL DEFAULT ''
      notes TEXT NOT NULL DEFAULT ''
      created_at TEXT NOT NULL DEFAULT (datetime('now'))
    `,
    [index('idx_loyalty_customer', 'customer_id, created_at'), index('idx_loyalty_order', 'order_id')],
  ),
];

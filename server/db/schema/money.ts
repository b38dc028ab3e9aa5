import { index, type Table, table, uniqueIndex } from './table';

export const moneyTables: Table[] = [
  table(
    'settlement_accounts',
    `
    id TEXT PRIMARY KEY
    name TEXT NOT NULL
    type TEXT NOT NULL DEFAULT 'receivable' -- receivable, cash_drawer
    is_default INTEGER NOT NULL DEFAULT 0
    created_at TEXT NOT NULL DEFAULT ''
    `,
  ),

  table(
    'payment_methods',
    `
    id TEXT PRIMARY KEY
    name TEXT NOT NULL -- what orders and payments store
    kind TEXT NOT NULL DEFAULT 'paid' -- cash, paid, receivable
    former_name_of TEXT -- the renamed method that left this row behind for its orders
    settlement_account_id TEXT
    sort_order INTEGER NOT NULL DEFAULT 0
    is_active INTEGER NOT NULL DEFAULT 1
    created_at TEXT NOT NULL DEFAULT ''
    `,
  ),

  table(
    'sales_channels',
    `
    id TEXT PRIMARY KEY
    name TEXT NOT NULL
    settlement_account_id TEXT
    auto_complete_order INTEGER NOT NULL DEFAULT 1
    print_kitchen_ticket INTEGER NOT NULL DEFAULT 1
    print_customer_receipt INTEGER NOT NULL DEFAULT 1
    count_cash_immediately INTEGER NOT NULL DEFAULT 1
    default_order_type TEXT NOT NULL DEFAULT ''
    require_customer_details INTEGER -- NULL: the channel's other switches decide, which is not 0
    sort_order INTEGER NOT NULL DEFAULT 0
    is_active INTEGER NOT NULL DEFAULT 1
    is_default INTEGER NOT NULL DEFAULT 0
    created_at TEXT NOT NULL DEFAULT ''
    updated_at TEXT NOT NULL DEFAULT ''
    `,
    [uniqueIndex('idx_sales_channels_name', 'name')],
  ),

  table(
    'channel_prices',
    `
    product_id TEXT NOT NULL
    sales_channel_id TEXT NOT NULL
    price REAL NOT NULL
    PRIMARY KEY (product_id, sales_channel_id)
    `,
    [index('idx_channel_prices_channel', 'sales_channel_id')],
  ),

  table(
    'settlement_transactions',
    `
    id TEXT PRIMARY KEY
    settlement_account_id TEXT NOT NULL
    type TEXT NOT NULL -- payment lowers the balance, adjustment raises it
    amount REAL NOT NULL -- always positive
    method TEXT NOT NULL DEFAULT ''
    notes TEXT NOT NULL DEFAULT ''
    cashier_id TEXT NOT NULL DEFAULT ''
    cashier_name TEXT NOT NULL DEFAULT ''
    shift_id TEXT
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
    `,
    [index('idx_settlement_tx_account', 'settlement_account_id, created_at')],
  ),

  table(
    'promotions',
    `
    id TEXT PRIMARY KEY
    name TEXT NOT NULL DEFAULT ''
    type TEXT NOT NULL DEFAULT 'buy_x_get_y' -- buy_x_get_y, order_discount
    buy_product_id TEXT NOT NULL DEFAULT ''
    buy_qty REAL NOT NULL DEFAULT 1
    get_product_id TEXT NOT NULL DEFAULT ''
    get_qty REAL NOT NULL DEFAULT 1
    discount_type TEXT NOT NULL DEFAULT 'free' -- free, percent, fixed
    discount_value REAL NOT NULL DEFAULT 0
    active INTEGER NOT NULL DEFAULT 1
    priority INTEGER NOT NULL DEFAULT 0 -- the highest is tried first
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
    starts_at TEXT NOT NULL DEFAULT '' -- YYYY-MM-DD, inclusive
    ends_at TEXT NOT NULL DEFAULT '' -- YYYY-MM-DD, inclusive
    days_of_week TEXT NOT NULL DEFAULT '' -- 0,3,6 with 0 for Sunday
    start_time TEXT NOT NULL DEFAULT '' -- HH:MM on the shop's clock
    end_time TEXT NOT NULL DEFAULT '' -- before start_time: past midnight
    channel_id TEXT NOT NULL DEFAULT ''
    min_subtotal REAL NOT NULL DEFAULT 0
    coupon_code TEXT NOT NULL DEFAULT ''
    `,
  ),
];

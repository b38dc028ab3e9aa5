import { index, type Table, table } from './table';

/**
 * Times are ISO instants, except where a comment says "SQLite time": those columns are compared in SQL
 * with datetime('now', …) and must be written in the same form.
 */
export const dineInTables: Table[] = [
  table(
    'dining_tables',
    `
    id TEXT PRIMARY KEY
    name TEXT NOT NULL
    zone TEXT NOT NULL DEFAULT ''
    sort_order INTEGER NOT NULL DEFAULT 0
    active INTEGER NOT NULL DEFAULT 1
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
    capacity INTEGER NOT NULL DEFAULT 0 -- seats; 0: not set
    pos_x REAL NOT NULL DEFAULT 0 -- percent of the room's width
    pos_y REAL NOT NULL DEFAULT 0 -- percent of its height; both 0: not placed
    shape TEXT NOT NULL DEFAULT 'square' -- square, circle, rect
    `,
  ),

  table(
    'table_moves',
    `
    id TEXT PRIMARY KEY
    order_id TEXT NOT NULL
    from_table_id TEXT NOT NULL DEFAULT ''
    from_table_name TEXT NOT NULL DEFAULT ''
    to_table_id TEXT NOT NULL DEFAULT ''
    to_table_name TEXT NOT NULL DEFAULT ''
    moved_by_name TEXT NOT NULL DEFAULT ''
    created_at TEXT NOT NULL DEFAULT (datetime('now'))
    `,
    [index('idx_table_moves_order', 'order_id')],
  ),

  table(
    'reservations',
    `
    id TEXT PRIMARY KEY
    customer_id TEXT NOT NULL DEFAULT ''
    name TEXT NOT NULL
    phone TEXT NOT NULL DEFAULT ''
    party_size INTEGER NOT NULL DEFAULT 2
    reserved_at TEXT NOT NULL
    table_id TEXT NOT NULL DEFAULT ''
    notes TEXT NOT NULL DEFAULT ''
    status TEXT NOT NULL DEFAULT 'booked' -- booked, seated, cancelled, no_show
    created_by TEXT NOT NULL DEFAULT ''
    created_at TEXT NOT NULL DEFAULT ''
    updated_at TEXT NOT NULL DEFAULT ''
    `,
    [index('idx_reservations_when', 'status, reserved_at')],
  ),

  table(
    'kitchen_print_jobs',
    `
    id TEXT PRIMARY KEY
    order_id TEXT NOT NULL
    created_by TEXT NOT NULL DEFAULT ''
    table_name TEXT NOT NULL DEFAULT ''
    items TEXT NOT NULL -- JSON
    status TEXT NOT NULL DEFAULT 'pending' -- pending, claimed, done, failed, stale, dismissed
    fail_reason TEXT NOT NULL DEFAULT ''
    created_at TEXT NOT NULL -- SQLite time
    claimed_at TEXT -- SQLite time
    printed_at TEXT -- SQLite time, also of a failure
    kind TEXT NOT NULL DEFAULT 'ticket' -- ticket, cancel
    `,
    [index('idx_kitchen_jobs_status', 'status, created_at')],
  ),

  table(
    'kds_screens',
    `
    id TEXT PRIMARY KEY
    name TEXT NOT NULL
    pin_hash TEXT NOT NULL
    stations TEXT NOT NULL DEFAULT '[]' -- JSON
    active INTEGER NOT NULL DEFAULT 1
    created_at TEXT NOT NULL
    `,
  ),

  table(
    'kds_tickets',
    `
    id TEXT PRIMARY KEY
    order_id TEXT NOT NULL
    station TEXT NOT NULL DEFAULT '' -- for people to read; stations decides who sees the card
    table_name TEXT NOT NULL DEFAULT ''
    created_by TEXT NOT NULL DEFAULT ''
    items TEXT NOT NULL -- JSON
    status TEXT NOT NULL DEFAULT 'new' -- new, preparing, ready, served, cancelled
    bumped_by TEXT NOT NULL DEFAULT ''
    created_at TEXT NOT NULL -- SQLite time
    preparing_at TEXT -- SQLite time
    ready_at TEXT -- SQLite time
    served_at TEXT -- SQLite time
    cancelled_at TEXT -- SQLite time
    stations TEXT NOT NULL DEFAULT '[]' -- JSON
    `,
    [index('idx_kds_tickets_status', 'status, created_at')],
  ),

  table(
    'waiter_accounts',
    `
    id TEXT PRIMARY KEY
    name TEXT NOT NULL
    pin_hash TEXT NOT NULL
    active INTEGER NOT NULL DEFAULT 1
    created_at TEXT NOT NULL
    permissions TEXT NOT NULL DEFAULT '{}' -- JSON
    `,
  ),

  table(
    'waiter_handovers',
    `
    id TEXT PRIMARY KEY
    order_id TEXT NOT NULL
    table_id TEXT NOT NULL DEFAULT ''
    table_name TEXT NOT NULL DEFAULT ''
    from_waiter_id TEXT NOT NULL DEFAULT ''
    from_waiter_name TEXT NOT NULL DEFAULT ''
    to_waiter_id TEXT NOT NULL DEFAULT ''
    to_waiter_name TEXT NOT NULL DEFAULT ''
    by_name TEXT NOT NULL DEFAULT ''
    by_kind TEXT NOT NULL DEFAULT '' -- waiter, cashier
    reason TEXT NOT NULL DEFAULT ''
    created_at TEXT NOT NULL DEFAULT ''
    `,
    [index('idx_waiter_handovers_order', 'order_id')],
  ),

  table(
    'self_orders',
    `
    id TEXT PRIMARY KEY
    code TEXT NOT NULL DEFAULT ''
    table_id TEXT NOT NULL DEFAULT ''
    table_name TEXT NOT NULL DEFAULT ''
    items TEXT NOT NULL DEFAULT '[]' -- JSON
    total REAL NOT NULL DEFAULT 0 -- at intake; accepting prices the lines again
    note TEXT NOT NULL DEFAULT ''
    customer_name TEXT NOT NULL DEFAULT ''
    status TEXT NOT NULL DEFAULT 'pending' -- pending, accepted, rejected, expired
    placed_at TEXT NOT NULL DEFAULT ''
    received_at TEXT NOT NULL DEFAULT (datetime('now')) -- SQLite time
    decided_at TEXT NOT NULL DEFAULT '' -- SQLite time
    decided_by TEXT NOT NULL DEFAULT ''
    order_id TEXT NOT NULL DEFAULT ''
    reject_reason TEXT NOT NULL DEFAULT ''
    fulfillment TEXT NOT NULL DEFAULT 'dine_in' -- dine_in, pickup, delivery
    customer_phone TEXT NOT NULL DEFAULT ''
    delivery_address TEXT NOT NULL DEFAULT ''
    `,
    [index('idx_self_orders_status', 'status, received_at')],
  ),

  table(
    'service_calls',
    `
    id TEXT PRIMARY KEY
    table_id TEXT NOT NULL DEFAULT ''
    table_name TEXT NOT NULL DEFAULT ''
    kind TEXT NOT NULL DEFAULT 'waiter' -- waiter, bill
    status TEXT NOT NULL DEFAULT 'open' -- open, closed
    placed_at TEXT NOT NULL DEFAULT ''
    created_at TEXT NOT NULL DEFAULT (datetime('now')) -- SQLite time
    closed_at TEXT NOT NULL DEFAULT '' -- SQLite time
    closed_by TEXT NOT NULL DEFAULT ''
    `,
    [index('idx_service_calls_open', 'status, created_at')],
  ),

  table(
    'menu_config',
    `
    id INTEGER PRIMARY KEY CHECK (id = 1)
    enabled INTEGER NOT NULL DEFAULT 0
    slug TEXT NOT NULL DEFAULT ''
    version INTEGER NOT NULL DEFAULT 0
    published_at TEXT NOT NULL DEFAULT ''
    tagline TEXT NOT NULL DEFAULT ''
    tagline_en TEXT NOT NULL DEFAULT ''
    logo_url TEXT NOT NULL DEFAULT ''
    cover_image TEXT NOT NULL DEFAULT ''
    opening_hours TEXT NOT NULL DEFAULT '' -- JSON; empty: no schedule
    closed_now INTEGER NOT NULL DEFAULT 0
    self_order_enabled INTEGER NOT NULL DEFAULT 0
    waiter_call_enabled INTEGER NOT NULL DEFAULT 0
    accept_window_minutes INTEGER NOT NULL DEFAULT 30
    qr_secret TEXT NOT NULL DEFAULT '' -- signs every printed table code: never replace it
    last_publish_error TEXT NOT NULL DEFAULT ''
    home_order_enabled INTEGER NOT NULL DEFAULT 0
    home_order_fulfillment TEXT NOT NULL DEFAULT 'both' -- pickup, delivery, both
    self_order_alert_seconds INTEGER NOT NULL DEFAULT 30
    `,
  ),
];

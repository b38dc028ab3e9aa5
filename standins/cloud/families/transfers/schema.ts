import { index, table } from '../../../../server/db/schema/table';

/** A transfer belongs to two locations, so its rows are the whole business's. */
export const tables = [
  table(
    'stock_transfers',
    `
    id TEXT PRIMARY KEY
    seq INTEGER NOT NULL UNIQUE
    ref_no TEXT NOT NULL
    from_location_id TEXT NOT NULL
    to_location_id TEXT NOT NULL
    status TEXT NOT NULL
    mode TEXT NOT NULL
    note TEXT NOT NULL DEFAULT ''
    step_note TEXT NOT NULL DEFAULT '' -- of the last step that had one
    created_by TEXT NOT NULL DEFAULT ''
    changed_by TEXT NOT NULL DEFAULT ''
    created_at TEXT NOT NULL
    `,
  ),
  table(
    'stock_transfer_lines',
    `
    id TEXT PRIMARY KEY
    transfer_id TEXT NOT NULL
    sort_order INTEGER NOT NULL
    inventory_id TEXT NOT NULL
    name TEXT NOT NULL
    unit TEXT NOT NULL
    unit_cost REAL NOT NULL DEFAULT 0 -- the source's average; taken again at shipping
    qty_requested REAL NOT NULL
    qty_sent REAL NOT NULL DEFAULT 0
    qty_received REAL NOT NULL DEFAULT 0
    outstanding REAL NOT NULL DEFAULT 0
    `,
    [index('idx_stock_transfer_lines_transfer', 'transfer_id')],
  ),
];

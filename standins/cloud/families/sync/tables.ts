import { table } from '../../../../server/db/schema/table';

/** `desktop` is the branch that a full desktop runs. */
export const syncTables = [
  table(
    'mirror',
    `
    desktop TEXT NOT NULL
    entity TEXT NOT NULL
    entity_id TEXT NOT NULL
    data TEXT NOT NULL -- JSON, as it came
    PRIMARY KEY (desktop, entity, entity_id)
    `,
  ),
  table(
    'desktop_numbers',
    `
    desktop TEXT NOT NULL
    entity TEXT NOT NULL
    id TEXT NOT NULL -- the desktop's own
    number INTEGER NOT NULL -- the one that its row has here
    PRIMARY KEY (desktop, entity, id)
    `,
  ),
  table(
    'desktop_items',
    `
    desktop TEXT NOT NULL
    id TEXT NOT NULL -- the desktop's own
    item TEXT NOT NULL -- the stock item's id here
    unit TEXT NOT NULL -- in which the desktop counts it; empty: as here
    PRIMARY KEY (desktop, id)
    `,
  ),
  table(
    'remote_ops',
    `
    seq INTEGER PRIMARY KEY AUTOINCREMENT
    desktop TEXT NOT NULL
    entity TEXT NOT NULL
    entity_id TEXT NOT NULL DEFAULT ''
    op TEXT NOT NULL DEFAULT ''
    payload TEXT -- JSON; NULL: the row as it is when the operation is pulled
    fetched INTEGER NOT NULL DEFAULT 0
    confirmed INTEGER NOT NULL DEFAULT 0
    `,
  ),
  table(
    'notices',
    `
    id TEXT PRIMARY KEY
    notice TEXT NOT NULL -- JSON
    `,
  ),
  table(
    'edited_orders',
    `
    id TEXT PRIMARY KEY
    sold_at TEXT NOT NULL -- of its first sale
    total REAL NOT NULL -- before its latest edit
    kept TEXT -- JSON: what the edit leaves as it was, until its sale has come
    `,
  ),
];

/** A guest names no business, so this table has no row policy. */
export const menusSql = `
  CREATE TABLE menus (
    slug text PRIMARY KEY,
    business_id text NOT NULL UNIQUE,
    branch_id text NOT NULL,
    from_desktop integer NOT NULL,
    qr_secret text NOT NULL,
    document text NOT NULL
  )`;

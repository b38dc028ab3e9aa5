export const TABLE_SHAPES = ['square', 'circle', 'rect'] as const;
export type TableShape = (typeof TABLE_SHAPES)[number];

export type DiningTable = {
  id: string;
  name: string;
  /** Tables with the same text are one zone; empty: none. */
  zone: string;
  sort_order: number;
  active: 0 | 1;
  /** Seats; 0 when not set. */
  capacity: number;
  /** In percent of the room; both 0: not placed. */
  pos_x: number;
  pos_y: number;
  shape: string;
};

export type FloorBill = {
  id: string;
  total: number;
  opened_at: string;
  items_count: number;
  paid_total: number;
  /** When the guests got their pre-bill; empty while none stands. */
  bill_printed_at: string;
  guest_count: number;
  waiter_id: string;
  waiter_name: string;
};

export type FloorReservation = Pick<
  Reservation,
  'id' | 'name' | 'phone' | 'party_size' | 'reserved_at' | 'notes'
>;

/** A table as the cashier's floor and the waiters' tablets show it. */
export type FloorTable = DiningTable & { order: FloorBill | null; reservation: FloorReservation | null };

/** An open bill that the floor cannot reach through a table. */
export type OrphanOrder = Pick<
  FloorBill,
  'id' | 'total' | 'opened_at' | 'items_count' | 'bill_printed_at'
> & {
  order_seq: number | null;
  table_id: string | null;
  table_name: string;
};

export const RESERVATION_STATUSES = ['booked', 'seated', 'cancelled', 'no_show'] as const;
export type ReservationStatus = (typeof RESERVATION_STATUSES)[number];

export type Reservation = {
  id: string;
  customer_id: string;
  name: string;
  phone: string;
  party_size: number;
  reserved_at: string;
  /** Empty while no table is kept for it. */
  table_id: string;
  /** Also empty when the table was deleted. */
  table_name: string;
  notes: string;
  status: ReservationStatus;
  created_by: string;
  created_at: string;
  updated_at: string;
};

export type ZoneChangeReply = { success: true; changed: number };
export type ZoneRenameReply = ZoneChangeReply & { zone: string };
/** `skipped_occupied` names the tables that were left alone because guests sit at them. */
export type ZoneSwitchReply = ZoneChangeReply & { skipped_occupied: string[] };
export type ZoneDeleteReply = { success: true; deleted: number; skipped_occupied: string[] };

export const BULK_TABLES_MAX_ROWS = 20;
export const BULK_TABLES_MAX_PER_ROW = 200;
export const BULK_TABLES_MAX_TOTAL = 1000;

/** A run of numbered tables in one zone. */
export type BulkTablesRow = {
  zone: string;
  prefix: string;
  start: number;
  count: number;
  capacity: number;
  shape: TableShape;
};

export type BulkTablesRequest = { zones: BulkTablesRow[]; dry_run?: boolean; skip_conflicts?: boolean };

/** Every answer about a plan carries this, also the refusals `name_taken` and `nothing_to_create`. */
export type BulkTablesPreview = {
  will_create: number;
  conflicts_total: number;
  rows: {
    zone: string;
    count: number;
    will_create: number;
    first: string;
    last: string;
    /** The first twenty names that are taken. */
    conflicts: string[];
    conflicts_total: number;
  }[];
};

export type BulkTablesReply = BulkTablesPreview & {
  created: number;
  zones: { zone: string; created: number }[];
};

export type TableMoveReply = {
  success: true;
  table_id: string;
  table_name: string;
  move_id: string;
  duplicate?: true;
};

export type TableMergeReply = { success: true; table_id: string; table_name: string; total: number };

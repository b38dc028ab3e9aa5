import type { OfBranch, Period, Takings } from './figures';

type Served = Takings & { guests: number; service_charge: number };

export type WaiterRow = Served & {
  key: string;
  name: string;
  aov: number;
  revenue_per_guest: number;
  pct: number;
};
type TableRow = WaiterRow & OfBranch & { zone: string };

export type MoveRow = OfBranch & {
  from_table_name: string;
  to_table_name: string;
  moved_by_name: string;
  created_at: string;
  order_seq: number | null;
};

type PlainTotals = Served & { service_charge_orders: number };

export type TableServiceTotals = PlainTotals & {
  aov: number;
  revenue_per_guest: number;
  guests_per_order: number;
  tables_used: number;
  turns_per_table: number;
  /** From the order to its printed bill, over the `billed_orders`. */
  avg_minutes_to_bill: number | null;
  billed_orders: number;
  moves: number;
};

/** `GET /api/reports/table-service` */
export type TableServiceReport = Period & { tables: TableRow[]; waiters: WaiterRow[]; moves: MoveRow[] } & (
    | { unavailable?: undefined; totals: TableServiceTotals }
    | { unavailable: true; reason: string; totals: PlainTotals }
  );

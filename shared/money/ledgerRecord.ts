import type { ProfitLine, ProfitRecord } from './profit';

/** A sale in the profit ledger: what it earned, and which sale it was. */
export type LedgerRecord = Omit<ProfitRecord, 'lines'> & {
  /** Only where the lines were asked for. */
  lines?: ProfitLine[];
  id: string;
  order_seq: number | null;
  date: string;
  /** The shop's day, weekday and hour of the sale; empty where its date cannot be read. */
  ymd: string;
  dow: number | null;
  hour: number | null;
  cashier_name: string;
  order_type: string;
  table_name: string;
  payment_status: string;
  payment_method: string;
  branch_id: string;
  /** What was given off the bill by hand and by offers. */
  discount: number;
  discounted: boolean;
  returned: boolean;
  unpaid: boolean;
  loss: boolean;
};

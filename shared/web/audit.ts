import type { OfBranch } from '../reports/figures';

export type AuditItem = { name?: string; qty?: number };

/** An action's own facts. Each action has a few of them. */
export type AuditDetails = {
  order_seq?: number | null;
  name?: string;
  description?: string;
  old_price?: number | null;
  new_price?: number | null;
  old_total?: number | null;
  new_total?: number | null;
  old_quantity?: number | null;
  new_quantity?: number | null;
  /** Of a drawer movement: `in` or `out`. */
  type?: string;
  reason?: string;
  variance?: number | null;
  shift_number?: number | null;
  count?: number;
  ref_no?: string;
  from?: string;
  from_name?: string;
  to?: string;
  to_name?: string;
  counted?: number;
  changed?: number;
  down?: number;
  up?: number;
  items?: AuditItem[];
  items_omitted?: number;
  fields?: string[];
  paid_from?: string;
};

export type AuditRow = OfBranch & {
  id: string | number;
  /** Also the cursor of the next page. */
  at: string;
  action: string;
  label: string;
  /** `owner`, `device`, `viewer` or `mcp`. */
  actor_kind: string;
  actor_name?: string | null;
  actor_id?: string | null;
  device_name?: string | null;
  details?: AuditDetails | null;
  subject_id?: string | null;
  amount?: number | null;
};

export type AuditPage = { rows: AuditRow[]; has_more: boolean };

/** The display name of each action, by its key. */
export type AuditActions = { actions: Record<string, string> };

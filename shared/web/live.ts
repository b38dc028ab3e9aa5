import type { HealthCounts, ReportedDevice } from './devices';

type Takings = { sales: number; orders: number };

export type LiveShift = Takings & {
  id: string;
  branch_name: string;
  shift_number: number;
  cashier_name?: string;
  open_minutes: number | null;
  /** What should be in the drawer now. */
  cash_expected: number;
};

export type LiveBranch = Takings & {
  branch_id: string;
  branch_name: string;
  avg_ticket: number;
  open_shifts: number;
};

/** `GET /api/web/live` */
export type LiveSnapshot = {
  /** False where the figures are those of the one branch in view. */
  needs_all_branches: boolean;
  stale_after_seconds?: number;
  totals: Takings & { avg_ticket: number; open_shifts: number; branches: number };
  open_shifts: LiveShift[];
  today: LiveBranch[];
  devices: HealthCounts & {
    total: number;
    offline_tills: Pick<ReportedDevice, 'id' | 'device_name' | 'branch_name' | 'health'>[];
  };
};

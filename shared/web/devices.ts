export const DEVICE_HEALTHS = ['online', 'idle', 'offline', 'never'] as const;
export type DeviceHealth = (typeof DEVICE_HEALTHS)[number];

/** How a till's copy of the catalog is doing; `unknown` for a device that reports none. */
export type PullHealth = 'ok' | 'error' | 'stale' | 'unknown';

export type ReportedDevice = {
  id: string;
  device_name: string;
  device_type: string;
  branch_id: string;
  branch_name: string;
  /** Only an `active` one may reach the cloud. */
  status: string;
  health: DeviceHealth;
  last_seen: string | null;
  minutes_since_seen: number | null;
  pull_health?: PullHealth;
  pull_last_at?: string | null;
  pull_last_error?: string;
  /** What the cloud has received from it and not booked yet. */
  queued?: number;
  queued_oldest?: string | null;
  queued_stuck?: boolean;
  queued_error?: string;
  /** What it has not sent yet, and what it has given up sending. */
  till_waiting?: number;
  till_held?: number;
  till_oldest?: string | null;
  till_stuck?: boolean;
  app_version?: string;
};

/** How many active devices are in each state. */
export type HealthCounts = Record<DeviceHealth, number>;

/** `GET /api/web/reports/devices` */
export type DevicesReportReply = {
  thresholds: { online_minutes: number; stale_hours: number };
  /** `devices` are the active ones; with the `stopped` they make `devices_total`. */
  totals: HealthCounts &
    Record<'branches' | 'active_branches' | 'devices' | 'devices_total' | 'stopped', number> &
    Partial<Record<'pull_broken' | 'queued' | 'queued_stuck' | 'till_unsent' | 'till_stuck', number>>;
  branches: {
    id: string;
    name: string;
    address: string;
    status: string;
    devices: number;
    offline: number;
    stopped: number;
    orders: number;
    last_sale_at: string | null;
  }[];
  devices: ReportedDevice[];
};

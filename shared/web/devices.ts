export const DEVICE_HEALTHS = ['online', 'idle', 'offline', 'never'] as const;
export type DeviceHealth = (typeof DEVICE_HEALTHS)[number];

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
};

/** How many active devices are in each state. */
export type HealthCounts = Record<DeviceHealth, number>;

/** `/api/web/reports/devices` */
export type DevicesReportReply = {
  thresholds: { online_minutes: number; stale_hours: number };
  /** `devices` are the active ones; with the `stopped` they make `devices_total`. */
  totals: HealthCounts &
    Record<'branches' | 'active_branches' | 'devices' | 'devices_total' | 'stopped', number>;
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

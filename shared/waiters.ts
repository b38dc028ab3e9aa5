import type { WaiterPermissions } from './access';

export type WaiterAccount = {
  id: string;
  name: string;
  active: boolean;
  created_at: string;
  permissions: WaiterPermissions;
};

/** Someone who can be given a table. */
export type RosterWaiter = Pick<WaiterAccount, 'id' | 'name'>;

export type WaiterLoginReply = RosterWaiter & {
  token: string;
  role: 'waiter';
  /** Missing when an employee's own PIN opened the tablet. */
  account?: true;
  permissions: WaiterPermissions;
};

/** The part of the shop's settings that a tablet may know. */
export type WaiterContextReply = {
  /** A `manager` may act on every waiter's table. */
  waiter: (RosterWaiter & { manager: boolean; permissions: WaiterPermissions }) | null;
  businessName: string;
  taxEnabled: boolean;
  taxRate: number;
  taxName: string;
  pricesIncludeTax: boolean;
  language: string;
  tablesEnabled: boolean;
  modifiersEnabled: boolean;
  /** In minutes. */
  timerYellow: number;
  timerRed: number;
  channels: { id: string; name: string; is_default: number }[];
};

/** Whether waiters' tablets, or kitchen screens, are let in, and where they find this machine, best first. */
export type DeviceAccessInfo = { enabled: boolean; port: number; addresses: string[]; urls: string[] };

type Receiver = { success: true; waiter_id: string; waiter_name: string };

export type AssignWaiterReply = Receiver & { assign_id: string; duplicate?: true; unchanged?: true };

export type HandoverReply = Receiver & {
  handover_id: string;
  handed: number;
  /** The names of the tables that were handed. */
  tables: string[];
  duplicate: number;
  skipped: number;
};

/** Whether a waiter may act on a bill: it is theirs or nobody's. Old bills know their waiter by name alone. */
export function servesBill(waiter: RosterWaiter, bill: { waiter_id: string; waiter_name: string }): boolean {
  if (bill.waiter_id) return bill.waiter_id === String(waiter.id);
  return ['', waiter.name.trim()].includes(bill.waiter_name.trim());
}

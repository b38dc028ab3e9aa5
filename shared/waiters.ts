import type { WaiterPermissions } from './access';
import type { DevicePing } from './deviceAccess';

export type WaiterAccount = {
  id: string;
  name: string;
  active: boolean;
  created_at: string;
  permissions: WaiterPermissions;
};

/** `POST /api/waiter/accounts` */
export type WaiterAccountRequest = { name: string; pin: string; permissions?: Partial<WaiterPermissions> };
/** `PUT /api/waiter/accounts/:id` names what it changes, also of the permissions. */
export type WaiterAccountChangeRequest = Partial<WaiterAccountRequest & { active: boolean }>;

/** Someone who can be given a table. */
export type RosterWaiter = Pick<WaiterAccount, 'id' | 'name'>;

/** `POST /api/waiter/login` */
export type WaiterLoginReply = RosterWaiter & {
  token: string;
  role: 'waiter';
  /** Missing when an employee's own PIN opened the tablet. */
  account?: true;
  permissions: WaiterPermissions;
};

export type WaiterPing = DevicePing & { waiter: RosterWaiter | null };

/** `GET /api/waiter/context`. The part of the shop's settings that a tablet may know. */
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

type Receiver = { success: true; waiter_id: string; waiter_name: string };

/** `POST /api/orders/:id/assign-waiter` */
export type AssignWaiterRequest = {
  to_waiter_id: string;
  /** The caller's own id, under which the table is handed once. */
  assign_id?: string;
  reason?: string;
  by_name?: string;
};
export type AssignWaiterReply = Receiver & { assign_id: string; duplicate?: true; unchanged?: true };

/** `POST /api/waiter/handover`; without `order_ids` all that the waiter holds. */
export type HandoverRequest = {
  to_waiter_id: string;
  order_ids?: string[];
  /** The caller's own id, under which the tables are handed once. */
  handover_id?: string;
  reason?: string;
};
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

import type { Permissions, Role } from './access';

/** Someone who signs in at the till. No reply holds a PIN or its digest. */
export type CashierAccount = {
  id: string;
  name: string;
  role: Role;
  permission_overrides: Permissions;
  active: boolean;
};

/** The pads that ask for the manager PIN take no more digits than this. */
export const LONGEST_MANAGER_PIN = 12;

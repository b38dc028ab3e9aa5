import type { PermissionKey } from '../../shared/access';
import { useAdminPinHeld } from '../app/session/adminPin';
import { useCashier } from '../app/session/CashierProvider';
import { isWebAccount, signedInRole, webRolePermissions } from '../app/webAccount/webSession';

/** What the person before the screen may open in the back office. */
export type Rights = {
  /** The manager PIN was typed, or a web account is signed in. */
  unlocked: boolean;
  /** The role of a web account that sees only a part: an accountant, a stock keeper, a cashier. */
  restrictedRole?: string;
  /** A web account that opens every page and saves on none. */
  viewOnly?: boolean;
  may: (permission: PermissionKey | 'suppliers.read') => boolean;
};

export function useRights(): Rights {
  const { cashier } = useCashier();
  const webAccount = isWebAccount();
  const unlocked = useAdminPinHeld() || webAccount;
  const role = webAccount ? signedInRole() : undefined;
  const member = role === 'cashier' ? { role, perms: {} } : webAccount ? webRolePermissions() : null;
  const held = (member?.perms ?? cashier?.permissions ?? {}) as Record<string, unknown>;
  return {
    unlocked,
    restrictedRole: member?.role,
    viewOnly: role === 'viewer',
    may: permission => (unlocked && !member) || held[permission] === true,
  };
}

import type { PermissionKey } from '../../shared/access';
import { isOnlineTill } from '../app/onlineTill';
import { useAdminPinHeld } from '../app/session/adminPin';
import { useCashier } from '../app/session/CashierProvider';
import { isWebEdition, webRolePermissions } from '../app/webSession';

/** What the person before the screen may open in the back office. */
export type Rights = {
  /** The manager PIN was typed, or a web account is signed in. */
  unlocked: boolean;
  /** The role of a web account that sees only a part: an accountant, a stock keeper. */
  restrictedRole?: string;
  may: (permission: PermissionKey | 'suppliers.read') => boolean;
};

export function useRights(): Rights {
  const { cashier } = useCashier();
  const webAccount = isWebEdition() && !isOnlineTill();
  const unlocked = useAdminPinHeld() || webAccount;
  const member = webAccount ? webRolePermissions() : null;
  const held = (member?.perms ?? cashier?.permissions ?? {}) as Record<string, unknown>;
  return {
    unlocked,
    restrictedRole: member?.role,
    may: permission => (unlocked && !member) || held[permission] === true,
  };
}

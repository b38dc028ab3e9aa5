import { type ReactNode, useState } from 'react';
import { hasPermission, type PermissionKey } from '../../../shared/access';
import { useLang } from '../../i18n/language';
import { useCashier } from '../session/CashierProvider';
import { authHeaders } from '../session/staffHeaders';
import { AdminPinDialog } from './AdminPinDialog';

type Headers = Record<string, string>;
type Action = (headers: Headers) => Promise<unknown>;

export type ManagerApproval = {
  /**
   * Runs the action at once when the signed-in cashier may do it; else the manager types the PIN first, and
   * the call settles without waiting for that.
   */
  approve: (action: Action, permission?: PermissionKey) => Promise<unknown>;
  /** The dialog; the screen shows it somewhere, once. */
  modal: ReactNode;
  hasApprove: boolean;
};

type Options = { permission?: PermissionKey; title?: string; description?: string };

export function useManagerApproval({
  permission = 'pos.approve',
  title,
  description,
}: Options = {}): ManagerApproval {
  const { t } = useLang();
  const { cashier } = useCashier();
  const [waiting, setWaiting] = useState<{ action: Action } | null>(null);

  async function approve(action: Action, key: PermissionKey = permission) {
    if (hasPermission(cashier?.permissions, key)) return action(authHeaders());
    setWaiting({ action });
  }

  function run(pin: string) {
    setWaiting(null);
    waiting?.action({ ...authHeaders(), 'x-admin-pin': pin });
  }

  const modal = (
    <AdminPinDialog
      open={waiting !== null}
      onTop
      title={title ?? t('Manager approval')}
      description={description ?? t('Enter the manager PIN to continue.')}
      onClose={() => setWaiting(null)}
      onVerified={run}
    />
  );
  return { approve, modal, hasApprove: hasPermission(cashier?.permissions, permission) };
}

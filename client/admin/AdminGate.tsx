import { type ReactNode, useEffect } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { AdminPinDialog } from '../app/approval/AdminPinDialog';
import { isOnlineTill } from '../app/onlineTill';
import { holdAdminPin, useAdminPinHeld } from '../app/session/adminPin';
import { useCashier } from '../app/session/CashierProvider';
import { FirstStartGate } from '../app/session/FirstStartGate';
import { isThinEngine } from '../app/thinEngine';
import { isWebEdition } from '../app/webSession';
import { useLang } from '../i18n/language';
import { hasAdminPermission } from './access';

/**
 * Lets in whose rights open some page of the back office, and whoever types the manager PIN. The owner's web
 * account has signed in already.
 */
export function AdminGate({ children }: { children: ReactNode }) {
  const { t } = useLang();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const { cashier, checkSession } = useCashier();
  const pinHeld = useAdminPinHeld();

  const unlocked = pinHeld || (isWebEdition() && !isOnlineTill());
  const byRights = !unlocked && hasAdminPermission(cashier?.permissions, isThinEngine());

  // A sign-in of yesterday would open pages that the server then refuses to fill.
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked again with every page
  useEffect(() => {
    if (byRights) checkSession();
  }, [byRights, checkSession, pathname]);

  if (unlocked || byRights) return children;
  return (
    <FirstStartGate>
      <div className="tv-wall h-dvh" />
      <AdminPinDialog
        open
        title={t('Admin Access')}
        description={t('Enter admin PIN to open the management panel')}
        onClose={() => navigate('/')}
        onVerified={holdAdminPin}
      />
    </FirstStartGate>
  );
}

import { type ReactNode, useEffect } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { AdminPinDialog } from '../app/approval/AdminPinDialog';
import { holdAdminPin } from '../app/session/adminPin';
import { useCashier } from '../app/session/CashierProvider';
import { FirstStartGate } from '../app/session/FirstStartGate';
import { useLang } from '../i18n/language';
import type { Visit } from './guards';

/**
 * Lets in whose rights open some page of the back office, and whoever types the manager PIN. The owner's web
 * account has signed in already.
 */
export function AdminGate({ visit, children }: { visit: Visit; children: ReactNode }) {
  const { t } = useLang();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const { checkSession } = useCashier();
  const { unlocked } = visit.rights;
  const byRights = !unlocked && visit.visible.length > 0;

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

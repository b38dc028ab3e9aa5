import { Navigate, useLocation } from 'react-router';
import { adminRedirect } from '../app/guards';
import { isOnlineTill } from '../app/onlineTill';
import { page } from '../app/page';
import { useTablet } from '../app/tablet';
import { isThinEngine } from '../app/thinEngine';

const BackOffice = page(() => import('./BackOffice'), 'BackOffice');

/** The back office, as far as this device has one. */
export function AdminRoute() {
  const { pathname } = useLocation();
  const { isTablet } = useTablet();
  const device = { isTablet, isThin: isThinEngine(), onlineTill: isOnlineTill() };
  const elsewhere = adminRedirect(pathname, device);
  return elsewhere ? <Navigate to={elsewhere} replace /> : <BackOffice />;
}

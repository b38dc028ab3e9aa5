import { Navigate, useLocation } from 'react-router';
import { isOnlineTill } from '../app/device/onlineTill';
import { isThinEngine } from '../app/device/thinEngine';
import { page } from '../app/pages/page';
import { adminRedirect } from '../app/pages/redirects';
import { isTablet } from '../app/pairing/tablet';

const BackOffice = page(() => import('./BackOffice'), 'BackOffice');

/** The back office, as far as this device has one. */
export function AdminRoute() {
  const { pathname } = useLocation();
  const device = { isTablet: isTablet(), isThin: isThinEngine(), onlineTill: isOnlineTill() };
  const elsewhere = adminRedirect(pathname, device);
  return elsewhere ? <Navigate to={elsewhere} replace /> : <BackOffice />;
}

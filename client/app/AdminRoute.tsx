import { Navigate, useLocation } from 'react-router';
import { adminRedirect } from './guards';
import { isOnlineTill } from './onlineTill';
import { page } from './page';
import { useTablet } from './tablet';
import { isThinEngine } from './thinEngine';

const AdminLayout = page(() => import('../admin/AdminLayout'), 'AdminLayout');

/** The back office, as far as this device has one. */
export function AdminRoute() {
  const { pathname } = useLocation();
  const { isTablet } = useTablet();
  const device = { isTablet, isThin: isThinEngine(), onlineTill: isOnlineTill() };
  const elsewhere = adminRedirect(pathname, device);
  return elsewhere ? <Navigate to={elsewhere} replace /> : <AdminLayout />;
}

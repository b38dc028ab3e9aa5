import { Navigate } from 'react-router';
import { page } from '../../app/page';
import { useActiveLocation } from '../../office/web/useActiveLocation';

const TodayReport = page(() => import('./TodayReport'), 'TodayReport');

/** What `/admin` shows. A warehouse sells nothing, so it has no business day. */
export function AdminHome() {
  const { loading, isWarehouse } = useActiveLocation();
  if (loading) return null;
  return isWarehouse ? <Navigate to="/admin/inventory" replace /> : <TodayReport />;
}

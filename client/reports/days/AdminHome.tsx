import { page } from '../../app/pages/page';
import { useActiveLocation } from '../../office/web/useActiveLocation';

const TodayReport = page(() => import('./TodayReport'), 'TodayReport');
const WarehouseHome = page(() => import('../../stock/areas/WarehouseHome'), 'WarehouseHome');

/** What `/admin` shows. A warehouse sells nothing, so it has no business day. */
export function AdminHome() {
  const { loading, isWarehouse } = useActiveLocation();
  if (loading) return null;
  return isWarehouse ? <WarehouseHome /> : <TodayReport />;
}

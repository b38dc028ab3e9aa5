import { type Location, STAFF_FOOD_STORE } from '../../../shared/web/locations';
import { createLoadedStore, useStore } from '../../app/store';
import { isWebEdition } from '../../app/webSession';
import { fetchWebSession } from './locations';

type ActiveLocation = {
  loc: Location | null;
  loading: boolean;
  isWarehouse: boolean;
  isStaffFood: boolean;
};

const active = createLoadedStore<Location | null>(async () => {
  const session = isWebEdition() ? await fetchWebSession() : undefined;
  return (session?.ok && session.data.location) || null;
});

/** Where the web account works. Asked once: switching loads the page anew. A shop's own machine has none. */
export function useActiveLocation(): ActiveLocation {
  const { value } = useStore(active);
  const loc = value ?? null;
  const isWarehouse = loc?.type === 'warehouse';
  return {
    loc,
    loading: isWebEdition() && value === undefined,
    isWarehouse,
    isStaffFood: isWarehouse && loc.id === STAFF_FOOD_STORE,
  };
}

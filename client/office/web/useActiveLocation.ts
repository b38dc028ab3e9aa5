import { type Location, STAFF_FOOD_STORE } from '../../../shared/web/locations';
import type { WebSession } from '../../../shared/web/session';
import { createLoadedStore, useStore } from '../../app/store';
import { isWebEdition } from '../../app/webSession';
import { fetchWebSession } from './locations';

type ActiveLocation = {
  loc: Location | null;
  loading: boolean;
  isWarehouse: boolean;
  isStaffFood: boolean;
};

/** Asked once: switching loads the page anew. Null after a failure, and on a shop's own machine. */
export const accountSession = createLoadedStore<WebSession | null>(async () => {
  const session = isWebEdition() ? await fetchWebSession() : undefined;
  return session?.ok ? session.data : null;
});

/** Where the web account works. A shop's own machine has none. */
export function useActiveLocation(): ActiveLocation {
  const { value } = useStore(accountSession);
  const loc = value?.location ?? null;
  const isWarehouse = loc?.type === 'warehouse';
  return {
    loc,
    loading: isWebEdition() && value === undefined,
    isWarehouse,
    isStaffFood: isWarehouse && loc.id === STAFF_FOOD_STORE,
  };
}

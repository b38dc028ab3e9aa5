import type { LocationRecord } from '../../../shared/web/locations';
import type { WebSession } from '../../../shared/web/session';
import type { Reply } from '../../app/api';
import { useAfterWrites } from '../../app/useAfterWrites';
import type { Load } from '../../app/useLoad';
import { fetchLocations, fetchWebSession } from './locations';
import { useWebLoad } from './useWebLoad';

export type Places = {
  locations: LocationRecord[];
  /** Where the account works; empty for all locations. */
  activeId: string;
  permissions: NonNullable<WebSession['permissions']>;
};

/** Among the features that the settings switch on is the staff's own store. */
export const CHANGES_LOCATIONS = /^\/api\/(web\/(branches|warehouses)|business-settings$)/;

/** The business's locations and the one worked in, read again when this page has changed one. */
export function usePlaces(): Load<Places> {
  const places = useWebLoad(fetchPlaces);
  useAfterWrites(CHANGES_LOCATIONS, places.refresh);
  return places;
}

async function fetchPlaces(): Promise<Reply<Places>> {
  const [session, list] = await Promise.all([fetchWebSession(), fetchLocations()]);
  if (!list.ok) return list;
  if (!session.ok) return session;
  const { location, permissions = [] } = session.data;
  return { ...list, data: { locations: list.data, activeId: location?.id ?? '', permissions } };
}

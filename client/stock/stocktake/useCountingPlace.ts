import type { Reply } from '../../app/api';
import { isWebEdition } from '../../app/webSession';
import { fetchLocations, fetchWebSession } from '../../office/web/locations';
import type { Places } from '../areas/sections';
import { fetchStorageAreas } from '../areas/storageAreas';
import { useRead } from '../areas/useRead';

type Heading = { locationName?: string; mustChoose?: boolean };

async function readHeading(): Promise<Reply<Heading>> {
  const [session, locations] = await Promise.all([fetchWebSession(), fetchLocations()]);
  if (!session.ok) return session;
  if (!locations.ok) return locations;
  const stores = locations.data.filter(({ type }) => type === 'store');
  const pinned = locations.data.find(({ id }) => id === session.data.branch_id);
  const counted = pinned ?? (stores.length === 1 ? stores[0] : undefined);
  return { ...session, data: { locationName: counted?.name, mustChoose: !counted && stores.length > 1 } };
}

/** In the web edition: which location is counted, and its areas. Counting goes on without either. */
export function useCountingPlace(): Heading & { places?: Places } {
  const key = isWebEdition() ? 'web' : null;
  const heading = useRead(key, readHeading).data;
  const places = useRead(key, fetchStorageAreas).data;
  return { ...heading, places: places?.areas.length ? places : undefined };
}

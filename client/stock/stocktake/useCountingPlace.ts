import type { Reply } from '../../app/api';
import { fetchLocations, fetchWebSession } from '../../office/web/locations';
import { useWebLoad } from '../../office/web/useWebLoad';
import type { Places } from '../areas/sections';
import { fetchStorageAreas } from '../areas/storageAreas';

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
  const heading = useWebLoad(readHeading).data;
  const places = useWebLoad(fetchStorageAreas).data;
  return { ...heading, places: places?.areas.length ? places : undefined };
}

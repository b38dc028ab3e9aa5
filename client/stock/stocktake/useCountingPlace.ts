import { useActiveLocation } from '../../office/web/useActiveLocation';
import { useWebLoad } from '../../office/web/useWebLoad';
import type { Places } from '../areas/sections';
import { fetchStorageAreas } from '../areas/storageAreas';

/** In the web edition: which location is counted, and its areas. Counting goes on without either. */
export function useCountingPlace(): { locationName?: string; places?: Places } {
  const { loc } = useActiveLocation();
  const places = useWebLoad(fetchStorageAreas).data;
  return { locationName: loc?.name, places: places?.areas.length ? places : undefined };
}

import type { LocationRecord } from '../../../shared/web/locations';
import { useActiveLocation } from './useActiveLocation';
import { useLocations } from './useLocations';

/** The names of the locations in view whose books are kept on a computer of their own; empty where there are none. */
export function useDesktopBranches(): string {
  const { loc, loading } = useActiveLocation();
  const all = useLocations();
  return loading ? '' : desktopBranchesOf(all, loc?.id);
}

/** Without `activeId` all locations are in view. */
export const desktopBranchesOf = (
  locations: Pick<LocationRecord, 'id' | 'name' | 'has_desktop'>[],
  activeId?: string,
): string =>
  locations
    .filter(({ id, has_desktop }) => has_desktop && (!activeId || activeId === id))
    .map(({ name }) => name)
    .join('، ');

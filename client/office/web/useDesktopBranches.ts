import { useActiveLocation } from './useActiveLocation';
import { useLocations } from './useLocations';

/** The names of the locations in view whose books are kept on a computer of their own; empty where there are none. */
export function useDesktopBranches(): string {
  const { loc, loading } = useActiveLocation();
  return useLocations()
    .filter(({ id, has_desktop }) => has_desktop && !loading && (!loc || loc.id === id))
    .map(({ name }) => name)
    .join('، ');
}

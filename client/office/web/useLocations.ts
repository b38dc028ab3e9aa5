import type { BranchList, LocationList, LocationRecord } from '../../../shared/web/locations';
import { isOnlineTill } from '../../app/onlineTill';
import { useLoad } from '../../app/useLoad';
import { isWebEdition } from '../../app/webSession';
import { useActiveLocation } from './useActiveLocation';

/**
 * The business's locations, where there are several to tell apart. None on a shop's own machine, or after a failure.
 */
export function useSeveralLocations(): LocationRecord[] {
  const { data } = useLoad<LocationList>(isWebEdition() && !isOnlineTill() ? '/api/web/locations' : null);
  const locations = data?.locations ?? [];
  return locations.length > 1 ? locations : [];
}

/** Whether several branches are in view at once: nothing that belongs to one of them can be written then. */
export function useViewsSeveralBranches(): boolean {
  const { loc, loading } = useActiveLocation();
  const { data } = useLoad<BranchList>(isWebEdition() && !isOnlineTill() ? '/api/web/branches' : null);
  return !loading && !loc && (data?.branches?.length ?? 0) > 1;
}

/** Names the location of a row while several branches are in view, and gives nothing otherwise. */
export type LocationOfRow = (row: { branch_id?: string | null }) => string | undefined;

export function useLocationOfRow(): LocationOfRow {
  const locations = useSeveralLocations();
  const viewsSeveral = useViewsSeveralBranches();
  return ({ branch_id }) => (viewsSeveral ? locations.find(({ id }) => id === branch_id)?.name : undefined);
}

import type { BranchList, BranchRecord } from '../../../shared/web/locations';
import { useFetchedResource } from './useResource';

const staySignedIn = () => {};

/** None until they are known, or when they cannot be had. */
export const useBranches = (): BranchRecord[] =>
  useFetchedResource<BranchList>('/web/branches', staySignedIn).data?.branches ?? [];

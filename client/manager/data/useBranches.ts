import type { OfBranch } from '../../../shared/reports/figures';
import type { BranchList, BranchRecord } from '../../../shared/web/locations';
import type { WebSession } from '../../../shared/web/session';
import { useResource } from './useResource';

/** None until they are known, or when they cannot be had. */
export const useBranches = (): BranchRecord[] =>
  useResource<BranchList>('/web/branches').data?.branches ?? [];

/** Names a row's branch while several are in view, and gives nothing otherwise. */
export function useBranchOfRow({ branch_id: shown }: WebSession) {
  const branches = useBranches();
  const several = !shown && branches.length > 1;
  return ({ branch_id }: OfBranch) =>
    several ? branches.find(({ id }) => id === branch_id)?.name : undefined;
}

import type { Load } from '../../app/reading/useLoad';
import { isWebEdition } from '../../app/webAccount/webSession';
import { fetchWebBranchScope, type WebBranchScope } from '../../office/web/branchCatalog';
import { useWebLoad } from '../../office/web/useWebLoad';

export type BranchScope = Pick<WebBranchScope, 'scoped' | 'branchName'>;

const WHOLE_SHOP: BranchScope = { scoped: false, branchName: '' };

/** Whether the owner works inside one of several branches, where the cloud keeps only the price of an edit. */
export function useBranchScope(): Load<BranchScope> {
  const scope = useWebLoad(fetchWebBranchScope);
  return isWebEdition() ? scope : { ...scope, data: WHOLE_SHOP };
}
